#pragma once

namespace cribbage {
// Undos for videos: whether, how many a video brings, and how many videos a day.
class AbTestsUndoForAds {
 public:
  AbTestsUndoForAds() { SetupVariables(); }
  void SetupVariables();
  bool IsUndoForAdsLimitReached() const;
  void IncrementUndoForAdsCount() const;

  bool UndoForAdsEnable = false;
  int UndoForAdsCount = 0, UndoForAdsDayLimit = 0;
};
}
