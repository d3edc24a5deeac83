#pragma once

namespace cribbage {
// How many videos a day may stand for a challenge, or add coins to its medal.
class AbTestChallenges {
 public:
  static constexpr auto COMPLETE_COUNT = "WatchAdsToCompleteCount", ADD_COINS_COUNT = "WatchAdsToAddCoins",
                        SAVED_UPDATE_DAY = "WatchAdsSavedUpdateDay";
  AbTestChallenges() { SetupVariables(); }
  void SetupVariables();
  bool IsAdsToCompleteLimitReached() const;
  bool IsAdsToAddCoinsLimitReached() const;
  static void IncrementWatchAdsToCompleteCount();
  static void IncrementWatchAdsToAddCoinsCount();
  static void ResetProgressIfNotUpdated();
  static bool UpdatedInCurrentDay();

  int WatchAdsToCompleteLimit = 0, WatchAdsToAddCoinsLimit = 0;
};
}
