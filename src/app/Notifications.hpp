#pragma once
#include <string_view>

namespace cribbage {
// Names that several features share; the others stand in the header of the feature that posts them.
struct Notifications {
  using Text = std::string_view;
  static constexpr Text NewGameCreatedNotification = "NewGameCreated";
  static constexpr Text GameControllerLoaded = "GameControllerLoaded";
  static constexpr Text MainMenuLoaded = "MainMenuLoaded";
  static constexpr Text UserProfileUpdated = "UserProfileUpdated";
  static constexpr Text SoundUpdated = "SoundUpdated";
  static constexpr Text CardSelected = "CardSelected";
  static constexpr Text PowerupUsed = "PowerupUsed";
  static constexpr Text RoundEnded = "RoundEnded";
  static constexpr Text GameEnded = "GameEnded";
  static constexpr Text GameEndedAchievement = "GameEndedAchievement";
  static constexpr Text CheckHint = "CheckHint";
  static constexpr Text BarFillDataLoaded = "BarFillDataLoaded";
  static constexpr Text BarFillPrizeGranted = "BarFillPrizeGranted";
  static constexpr Text BarFillPrizeFailed = "BarFillPrizeFailed";
  static constexpr Text RoundSummaryShown = "RoundSummaryShown";
  static constexpr Text NoADSPurchased = "NoAdsPurchaised";
  static constexpr Text ForfeitGameFromSideMenu = "ForfeitGameFromSideMenu";
  static constexpr Text ApplicationPauseState = "ApplicationPauseState";  // data: true when paused
};
}
