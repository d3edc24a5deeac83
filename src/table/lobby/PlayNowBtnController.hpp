#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
ENUMERATION(PlayNowLocation, Lobby, Leaderboard, GameOver)
ENUMERATION(PlayNowVariant, None, Normal, AggressiveBlue, AggressiveGold = 4, All = 7)

// Straight to a table, without any choice. Experiments decide where it shows and how it looks.
class PlayNowBtnController : public Component {
 public:
  PlayNowLocation location = PlayNowLocation::Lobby;
  PlayNowVariant enabledForVariants = PlayNowVariant::All;
  FIELDS(Component, location, enabledForVariants)
  static bool PlayNowButtonsEnabledInLocation(PlayNowLocation location);
  static PlayNowVariant GetButtonVariantForLocation(PlayNowLocation location);
  static void StartGameClassicManual();

 private:
  void Created() override;
  void FirstFrame() override;
};
}
