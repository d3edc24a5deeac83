#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// Decides when the banner shows at the table, and makes room for it.
class BannerInvoker : public Component {
 public:
  // At the table that is open; elsewhere nothing happens.
  static void TryShowBanner();
  static void HideBanner();
  static bool IsTutorialFinished();  // the table answers

  // What gives way, and by how much.
  float bannerSpacingForOpponentHand = 0, bannerSpacingForScoreNotification = 0, bannerSpacingForChallengeText = 0,
        bannerSpacingForMugginsDialog = 0, bannerSpacingForPlayerProfile = 0;
  Ref<Object> opponentHandTransform, scoreNotificationTransform, challengeTextTransform, mugginsDialog, playerProfile;
  FIELDS(Component, bannerSpacingForOpponentHand, bannerSpacingForScoreNotification, bannerSpacingForChallengeText,
         bannerSpacingForMugginsDialog, bannerSpacingForPlayerProfile, Optional(opponentHandTransform),
         Optional(scoreNotificationTransform), Optional(challengeTextTransform), Optional(mugginsDialog),
         Optional(playerProfile))

 private:
  void Created() override;
  void Destroyed() override { Finish(); }
  void Check();
  engine::Routine CheckLater();
  void Finish();
  void MakeRoom(float way);
  engine::RoutineHandle later;
};
}
