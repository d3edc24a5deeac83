#pragma once
#include "core/rules/Enums.hpp"
#include "ui/MomentDialog.hpp"

namespace cribbage {
// Tells the level at which a way to play opens.
class GameModeLockDialog : public MomentDialog {
 public:
  static constexpr auto REACH_TEXT = "Reach level {0} to get";
  static void Show(GameMode gameMode);

  GameMode gameMode = GameMode::Shotgun;
  int level = 0;
  engine::View mugginsPrefab, shotgunPrefab;  // pictures of the modes
  Ref<Object> iconPlaceholder;
  Ref<Label> unlockLevelLabel, gameModeLevelLabel, ownLevel, goalLevel;
  Ref<Slider> way;  // from the player's level to that one
  FIELDS(MomentDialog, mugginsPrefab, shotgunPrefab, iconPlaceholder, unlockLevelLabel, gameModeLevelLabel, ownLevel,
         goalLevel, way)

 protected:
  void FirstFrame() override;
};
}
