#pragma once

namespace cribbage {
// Undos for videos: whether, how many a video brings, and how many videos a day.
class AbTestsUndoForAds {
 public:
  static constexpr auto WATCH_ADS_TO_GET_UNDO_COUNT = "WatchAdsToGetUndoCount",
                        WATCH_ADS_FOR_UNDO_SAVED_UPDATE_DAY = "WatchAdsForUndoSavedUpdateDay";
  AbTestsUndoForAds() { SetupVariables(); }
  void SetupVariables();
  bool IsUndoForAdsLimitReached() const;
  void IncrementUndoForAdsCount() const;

  bool UndoForAdsEnable = false;
  int UndoForAdsCount = 0, UndoForAdsDayLimit = 0;

 private:
  static void ResetProgressIfNotUpdated();
  static bool UpdatedInCurrentDay();
};
}
