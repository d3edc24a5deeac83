#include "table/lobby/ReviewManager.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/AppSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PlayerRecord.hpp"
#include "app/PurchaseNotices.hpp"
#include "app/SessionManager.hpp"
#include "app/SystemInfoManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/random.hpp"
#include "progression/LevelManager.hpp"
#include "services/browser.hpp"
#include "store/StoreManager.hpp"
#include "table/lobby/MainMenuController.hpp"
#include "table/lobby/ReviewMeCanvas.hpp"
#include "ui/web/WebView.hpp"

namespace cribbage {
using Review = ReviewMeCanvas::ReviewResult;

// Whoever has answered on one device isn't asked again on the next.
template <class T>
struct Answered {
  const char* key;
  PlayerRecord<T> here{key};
  T Get() const { return PlayFabManager::GetObjectValue<T>(key).value_or(*here); }
  void Set(const T& answer) {
    here.Set(answer);
    PlayFabManager::SetObjectValue(key, answer);
  }
};
static Answered<std::string> reviewedVersion{"rm:lastReviewedVersion"};
static Answered<int> laterCount{"rm:laterCount"}, lastLevel{"rm:lastLevelDisplayed"};
static Answered<bool> isUnhappy{"rm:userUnhappy"};
static PlayerRecord<bool> showNow{"rm:showNow"};
static PlayerRecord<std::string> trigger{"rm:triggerName", "Unknown"};

bool ReviewManager::hasReviewed() { return !reviewedVersion.Get().empty(); }
int ReviewManager::DeclinedCount() { return laterCount.Get(); }
void ReviewManager::SetDeclinedCount(int count) { laterCount.Set(count); }
int ReviewManager::LastLevelDisplayed() { return lastLevel.Get(); }
bool ReviewManager::UserIsUnhappy() { return isUnhappy.Get(); }
bool ReviewManager::ShowOnNextOpportunity() { return *showNow; }
std::string ReviewManager::TriggerName() { return *trigger; }

bool ReviewManager::isReviewSupported() {
  return SystemInfoManager::IsBuildAndroid() || SystemInfoManager::IsBuildIOS();
}
std::string ReviewManager::ReviewURL() {
  return AppSettings::Text(SystemInfoManager::IsAmazonStore()  ? "reviewLinkAmazon"
                           : SystemInfoManager::IsGooglePlay() ? "reviewLinkGoogle"
                           : SystemInfoManager::IsBuildIOS()   ? "reviewLinkApple"
                                                               : "makerLink");
}
std::string ReviewManager::SurveyURL() { return AppSettings::Text("surveyLink"); }

bool ReviewManager::IsEnabled() { return !UserIsUnhappy() && LevelManager::level() >= 4 && DeclinedCount() < 4; }
bool ReviewManager::ShouldShowReview() {
  return IsEnabled() && LastLevelDisplayed() != LevelManager::level() && !hasReviewed() &&
         MainMenuController::hasBeenDisplayed;
}
void ReviewManager::Reset() {
  reviewedVersion.Set("");
  laterCount.Set(0);
  lastLevel.Set(0);
}

engine::Task<> ReviewManager::Initialize() {
  if (UserIsUnhappy()) return engine::Finished();
  const bool updated = SessionManager::SessionCount() > 1 && SessionManager::IsNewVersion();
  if (updated && (hasReviewed() || DeclineCountExceeded())) Reset();
  ObserveTriggers();
  return engine::Finished();
}

void ReviewManager::ObserveTriggers() {
  static const struct {
    NotificationName notification;
    float chance;
    const char* trigger;
  } triggers[] = {{Notifications::ChallengeCollected, .5f, "MedalCollected"},
                  {Notifications::LeagueAddedMedal, .5f, "MedalCollected"},
                  {LevelManager::LevelUpdatedNotificaton, .25f, "LevelUp"},
                  {Notifications::FreeStoreAdWatched, 1, "WatchedVideoAd"}};
  for (auto& trigger : triggers)
    NotificationManager::AddObserver(this, trigger.notification, [trigger] {
      if (IsEnabled() && Rng().Range(0.f, 1.f) <= trigger.chance) TriggerEventOccurred(trigger.trigger);
    });
  On(this, ProductPurchased, [](const StorePurchase&) {
    if (IsEnabled()) TriggerEventOccurred("PurchasedIAP");
  });
}
void ReviewManager::TriggerEventOccurred(const std::string& triggerName) {
  showNow.Set(true);
  trigger.Set(triggerName);
}

static const char* HandleAnswer(Review answer) {
  switch (answer) {
    case Review::Now:
      services::OpenAddress(ReviewManager::ReviewURL());
      reviewedVersion.Set(SystemInfoManager::BundleVersion());
      return "PositiveClick";
    case Review::Later: laterCount.Set(ReviewManager::DeclinedCount() + 1); return "PositiveDismiss";
    case Review::Survey:
      WebView::Show(WebViewRequest::GetRequest(ReviewManager::SurveyURL()));
      isUnhappy.Set(true);
      return "NegativeClick";
    case Review::DeclinedSurvey: break;
  }
  isUnhappy.Set(true);
  return "NegativeDismiss";
}

bool ReviewManager::ShowReview(std::function<void(bool)> completionHandler) {
  if (!ShouldShowReview()) return false;
  lastLevel.Set(LevelManager::level());
  showNow.Set(false);
  ReviewMeCanvas::Show([completionHandler = std::move(completionHandler)](Review answer) {
    AnalyticsManager::Log_ReviewResult(TriggerName(), HandleAnswer(answer));
    trigger.Set("Unknown");
    if (completionHandler) completionHandler(true);
  });
  return true;
}
}
