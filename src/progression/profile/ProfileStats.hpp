#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// The figures of one way to play.
class GameModeStats : public Component {
 public:
  Ref<Label> gamesPlayed, gamesWon, gamesSkunked, mostPointsInHand;
  Ref<Object> figures, unplayed;
  FIELDS(Component, Optional(gamesPlayed), Optional(gamesWon), Optional(gamesSkunked), Optional(mostPointsInHand),
         figures, unplayed)
};

// The player's statistics while the profile is switched off. Only for those who have logged in with Facebook.
class ProfileStats : public PresentableCanvas {
 public:
  static void OpenProfileScreen();
  void CloseProfileScreen() { Dismiss(); }

  Ref<Picture> profileImage;
  Ref<Label> level, medalsEarned;
  Ref<GameModeStats> classicStats, mugginsStats, shotgunStats;
  Ref<Button> close;
  FIELDS(PresentableCanvas, Optional(profileImage), Optional(level), Optional(medalsEarned), classicStats, mugginsStats,
         shotgunStats, close)

 protected:
  void Created() override;
};
}
