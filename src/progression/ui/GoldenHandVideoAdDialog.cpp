#include "progression/ui/GoldenHandVideoAdDialog.hpp"

#include "ads/WatchVideo.hpp"
#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/utils/Extensions.hpp"
#include "backend/PlayFabManager.hpp"
#include "engine/preferences.hpp"
#include "progression/LevelManager.hpp"
#include "progression/PowerupManager.hpp"
#include "progression/StatisticsManager.hpp"
#include "ui/Unasked.hpp"

namespace cribbage {
REGISTER(GoldenHandVideoAdDialog)
SCREEN(goldenvideo, "a golden hand for a video") { engine::Open<GoldenHandVideoAdDialog>(); }

static constexpr auto kRejections = "ghm:consecutiveRejectionCount", kNextGame = "ghcva:nextGameCount",
                      kLastGame = "ghcva:lastGameDisplayed", kForce = "ghcva:forceNextDisplay";
static constexpr auto kPlace = RewardedAdLocation::OFFER_GoldenHand;

int GoldenHandVideoAdDialog::ConsecutiveRejectionCount() { return PlayFabManager::GetIntValue(kRejections); }
void GoldenHandVideoAdDialog::SetConsecutiveRejectionCount(int count) {
  PlayFabManager::SetIntValue(kRejections, count);
}
int GoldenHandVideoAdDialog::NextGameCount() { return PlayFabManager::GetIntValue(kNextGame); }
void GoldenHandVideoAdDialog::SetNextGameCount(int games) { PlayFabManager::SetIntValue(kNextGame, games); }
int GoldenHandVideoAdDialog::LastGameDisplayed() { return PlayFabManager::GetIntValue(kLastGame); }
void GoldenHandVideoAdDialog::SetLastGameDisplayed(int games) { PlayFabManager::SetIntValue(kLastGame, games); }
bool GoldenHandVideoAdDialog::ForceNextDisplay() {
  return AppController::IsDebug() && engine::Preferences::Int(kForce) == 1;
}
void GoldenHandVideoAdDialog::SetForceNextDisplay(bool force) { engine::Preferences::Set(kForce, int(force)); }

int GoldenHandVideoAdDialog::CountThreshold() {
  const int level = LevelManager::level();
  return level < 10 ? 0 : level < 15 ? 2 : 4;
}
bool GoldenHandVideoAdDialog::IsEligible() {
  return StatisticsManager::TotalDollarsSpent() <= 0 && PowerupManager::IsUnlocked(PowerupType::GoldenHand) &&
         PowerupManager::GetBalance(PowerupType::GoldenHand) == 0 &&
         StatisticsManager::TotalGameCount() >= NextGameCount();
}
bool GoldenHandVideoAdDialog::CanShow(int handValue) {
  return ForceNextDisplay() || (IsEligible() && handValue <= CountThreshold());
}

void GoldenHandVideoAdDialog::Show(int handValue, Handler handler) {
  if (!CanShow(handValue) || !Unasked::MayOpen(Purpose::Wish)) return handler(false);
  if (AdManager::HasIncentivizedAd(kPlace)) {
    Unasked::HasOpened(Purpose::Wish);
    LoadView<GoldenHandVideoAdDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::GoldenHandVideoAdDialog)
        ->answerHandler = std::move(handler);
    SetForceNextDisplay(false);
  } else if (IsEligible()) {
    AdManager::LoadRewardedVideo(kPlace);
  }
}
void GoldenHandVideoAdDialog::FirstFrame() {
  showAd->clicked = [this] { ShowAd(); };
  declineAd->clicked = [this] { DeclineAd(); };
}

void GoldenHandVideoAdDialog::ShowAd() {
  canvasGroup->interactable = false;  // one video for one tap, however fast the finger
  // The hand is dealt anew, whatever has become of the dialog.
  WatchVideo(kPlace, {.shown = [self = Ref(*this), answer = std::exchange(answerHandler, {})](bool watched) {
               SetConsecutiveRejectionCount(0);
               AnalyticsManager::CVA_GoldenHand_Offered(watched ? "Accepted" : "Failed");
               if (answer) Guarded("golden hand", [&] { answer(watched); });
               if (self) self->Dismiss();
             }});
}
void GoldenHandVideoAdDialog::Gone() { EventExtensions::SafeInvoke(std::exchange(answerHandler, {}), false); }
void GoldenHandVideoAdDialog::DeclineAd() {
  static constexpr int kPauses[] = {1, 2, 4, 8, 15};
  AnalyticsManager::CVA_GoldenHand_Offered("Rejected");
  const int refusals = ConsecutiveRejectionCount() + 1;
  SetConsecutiveRejectionCount(refusals);
  SetNextGameCount(StatisticsManager::TotalGameCount() + kPauses[std::clamp(refusals, 1, 5) - 1]);
  Dismiss();
}
}
