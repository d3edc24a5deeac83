#pragma once

namespace cribbage {
// How many videos a day may stand for a challenge, or add coins to its medal.
class AbTestChallenges {
 public:
  AbTestChallenges() { SetupVariables(); }
  void SetupVariables();
  bool IsAdsToCompleteLimitReached() const;
  bool IsAdsToAddCoinsLimitReached() const;
  static void IncrementWatchAdsToCompleteCount();
  static void IncrementWatchAdsToAddCoinsCount();

  int WatchAdsToCompleteLimit = 0, WatchAdsToAddCoinsLimit = 0;
};
}
