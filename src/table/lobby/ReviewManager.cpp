#include "table/lobby/ReviewManager.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/AppSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PlayerData.hpp"
#include "app/SessionManager.hpp"
#include "app/StorageManager.hpp"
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

// A value of another type counts as missing: the prompt is not worth an error.
template <class T>
static T Kept(std::string_view key, T otherwise) {
  if (const Json* value = StorageManager::LocalValue(key); value && !value->is_null()) FromJson(*value, otherwise);
  return otherwise;
}

static constexpr auto kReviewedVersion = "rm:lastReviewedVersion", kLaterCount = "rm:laterCount",
                      kLastLevel = "rm:lastLevelDisplayed", kUnhappy = "rm:userUnhappy";
static const bool ownAnswers = PlayerData::Owns(kReviewedVersion) && PlayerData::Owns(kLaterCount) &&
                               PlayerData::Owns(kLastLevel) && PlayerData::Owns(kUnhappy);
// Whoever has answered on one device isn't asked again on the next.
template <class T>
static T Answered(const char* key, T otherwise) {
  return PlayFabManager::GetObjectValue<T>(key).value_or(Kept(key, otherwise));
}
template <class T>
static void Remember(const char* key, const T& answer) {
  StorageManager::SetLocalValue(key, answer);
  PlayFabManager::SetObjectValue(key, answer);
}
bool ReviewManager::hasReviewed() { return !Answered(kReviewedVersion, std::string()).empty(); }
int ReviewManager::DeclinedCount() { return Answered(kLaterCount, 0); }
int ReviewManager::LastLevelDisplayed() { return Answered(kLastLevel, 0); }
bool ReviewManager::UserIsUnhappy() { return Answered(kUnhappy, false); }
bool ReviewManager::ShowOnNextOpportunity() { return Kept("rm:showNow", false); }
std::string ReviewManager::TriggerName() { return Kept("rm:triggerName", std::string("Unknown")); }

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
  Remember(kReviewedVersion, std::string());
  Remember(kLaterCount, 0);
  Remember(kLastLevel, 0);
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
  NotificationManager::AddObserver(this, Notifications::PurchaseCompleted, [](const Notification& notification) {
    if (IsEnabled() && notification.Data<StoreProduct>()) TriggerEventOccurred("PurchasedIAP");
  });
}
void ReviewManager::TriggerEventOccurred(const std::string& triggerName) {
  StorageManager::SetLocalValue("rm:showNow", true);
  StorageManager::SetLocalValue("rm:triggerName", triggerName);
}

static const char* HandleAnswer(Review answer) {
  switch (answer) {
    case Review::Now:
      services::OpenAddress(ReviewManager::ReviewURL());
      Remember(kReviewedVersion, SystemInfoManager::BundleVersion());
      return "PositiveClick";
    case Review::Later: Remember(kLaterCount, ReviewManager::DeclinedCount() + 1); return "PositiveDismiss";
    case Review::Survey:
      WebView::Show(WebViewRequest::GetRequest(ReviewManager::SurveyURL()));
      Remember(kUnhappy, true);
      return "NegativeClick";
    case Review::DeclinedSurvey: break;
  }
  Remember(kUnhappy, true);
  return "NegativeDismiss";
}

bool ReviewManager::ShowReview(std::function<void(bool)> completionHandler) {
  if (!ShouldShowReview()) return false;
  Remember(kLastLevel, LevelManager::level());
  StorageManager::SetLocalValue("rm:showNow", false);
  ReviewMeCanvas::Show([completionHandler = std::move(completionHandler)](Review answer) {
    AnalyticsManager::Log_ReviewResult(TriggerName(), HandleAnswer(answer));
    StorageManager::SetLocalValue("rm:triggerName", nullptr);
    if (completionHandler) completionHandler(true);
  });
  return true;
}
}
