#include "store/club/SubscriptionPromotion.hpp"

#include "app/NotificationManager.hpp"
#include "app/PlayerRecord.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/AccountSetting.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/ABTestSubscriptions.hpp"
#include "cloud/variables/Experiments.hpp"
#include "store/club/ClubSubscriptionManager.hpp"

namespace cribbage {
using Club = ClubSubscriptionManager;
using PromoWindow = SubscriptionPromoDurationController;
using ClubLog = SubscriptionLogicCommand;

constexpr AccountSetting kDialogueShown{"SubscriptionDialogueShowed"};

bool SubscriptionTriggerController::IsSubscriptionsActivated(const ISubscriptionInfo& info) {
  const bool isDue = info.WithSubscription && ABTestTutorialGameCount::IsTutorialGamesEnded();
  return info.IsSubscribed || (isDue && FirstAdShown());
}
bool SubscriptionTriggerController::FirstAdShown() { return PlayFabManager::GetFlag(PlayFabFlags::FirstAdShown); }
bool SubscriptionTriggerController::IsDialogueAlreadyShown() { return kDialogueShown.Get() == 1; }
void SubscriptionTriggerController::SetDialogueShown() { kDialogueShown.Set(1); }

static PlayerRecord<std::optional<Utc>> finishPromoDate{"finishPromoDate"};
bool PromoWindow::ShowedEarlier() const { return finishPromoDate->has_value(); }
bool PromoWindow::ShowPromo() const {
  const auto left = finishPromoDate->value_or(Utc()) - engine::TheClock().UtcNow();
  // More is left only where the clock was ahead.
  return left.count() > 0 && left <= std::chrono::minutes(ABTestSubscriptions::SubscriptionPromoDuration());
}
void PromoWindow::FinishPromo() { finishPromoDate.Set(engine::TheClock().UtcNow()); }
void PromoWindow::Activate() {
  if (ShowedEarlier() || Club::CheckForActiveSale() || Club::GetSubscriptionImpl()->IsSubscribed()) return;
  const auto end = engine::TheClock().UtcNow() + std::chrono::minutes(ABTestSubscriptions::SubscriptionPromoDuration());
  finishPromoDate.Set(end);
  ClubLog::Instance().AddLog("finishPromoDate : " + ToIso(end));
  StartRoutine(WatchEnd());
}
engine::Routine PromoWindow::WatchEnd() {
  constexpr double UpdateTimeDuration = 1;
  while (ShowPromo()) co_await engine::RealSeconds(UpdateTimeDuration);
  NotificationManager::PostNotification(PromoDurationEndEvent);
}

static PlayerRecord<int> shownBannerCounter{"shownBannerCounter"};
bool LumoraBannerPeriodController::CheckOnShow() {
  const int period = ABTestSubscriptions::LumoraBannerPeriod();
  if (period == 0) return true;
  const bool isTime = *shownBannerCounter + 1 >= period;
  shownBannerCounter.Set(isTime ? 0 : *shownBannerCounter + 1);
  return isTime;
}
void LumoraBannerPeriodController::ActivateBanner() {
  shownBannerCounter.Set(ABTestSubscriptions::LumoraBannerPeriod());
}
}
