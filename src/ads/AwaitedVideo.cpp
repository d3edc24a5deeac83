#include "ads/AwaitedVideo.hpp"

#include "ads/AdUnavailableDialog.hpp"
#include "app/Singletons.hpp"
#include "app/logs/LogicLog.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
static engine::Routine Await(RewardedAdLocation location, std::function<void()> retry) {
  constexpr double kPatience = 2;
  const auto overlay = ActivityOverlay::Show();
  ServiceLogCommand::Instance().AddLog("Start Loading Reward AD");
  AdManager::LoadRewardedVideo(location);
  co_await engine::Seconds(kPatience);
  if (overlay) overlay->Dismiss();
  AdManager::HasIncentivizedAd(location) ? retry() : AdUnavailableDialog::Show({}, retry);
}
void AwaitVideo(RewardedAdLocation location, std::function<void()> retry) {
  CoroutineHelper::Instance().StartRoutine(Await(location, std::move(retry)));
}
}
