#include "goals/wheel/DailyWheelAdReward.hpp"

#include "ads/WatchVideo.hpp"
#include "analytics/trackers/DailyWheelAnalyticsTracker.hpp"

namespace cribbage {
void DailyWheelAdReward::WatchVideoAd(std::function<void()> spinCallback, std::function<void(bool)> shown) {
  static constexpr auto kPlace = RewardedAdLocation::OFFER_XP_BONUS;
  WatchVideo(kPlace, {.earned =
                          [spin = std::move(spinCallback)] {
                            DailyWheelAnalyticsTracker::AddTotalRewardedCounter(1);
                            spin();
                          },
                      .shown =
                          [shown = std::move(shown)](bool watched) {
                            if (!watched) AdManager::LoadRewardedVideo(kPlace);
                            shown(watched);
                          }});
}
}
