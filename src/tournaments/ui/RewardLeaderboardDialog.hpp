#pragma once
#include "app/NotificationName.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// What the place in the tournament brings, or the gift for whoever has just joined.
class RewardLeaderboardDialog : public PresentableCanvas, public IPopupDialog {
 public:
  enum class LeaderboardRewardType { Gift, Reward, None };
  static constexpr NotificationName CloseRewardLeaderboardDialog{"CloseCloseRewardLeaderboardDialog"};
  static RewardLeaderboardDialog* Show(LeaderboardRewardType type, std::function<void()> callback);
  void CloseDialog() override;
  void AnimatorDismiss() override { Dismiss(); }

  Ref<Label> topTitleText, userPlaceText, rewardCountText, descriptionText;
  Ref<Object> gift, userPlacePanel, coinContentRect, coinItem, crownItem;
  Ref<Button> collect;
  engine::View crownParticlePrefab;
  FIELDS(PresentableCanvas, topTitleText, userPlaceText, rewardCountText, descriptionText, gift, userPlacePanel,
         coinContentRect, coinItem, Optional(crownItem), collect, crownParticlePrefab)

 protected:
  void FirstFrame() override;
  void Sample() override { Fill("20", 24); }

 private:
  void SetDialogData(LeaderboardRewardType type);
  void SetWelcomeGiftData();
  void SetTournamentRewardData();
  void Fill(const std::string& coins, int crownPoints);
  void CollectRewardPress();
  void CreateParticle();
  LeaderboardRewardType activeType = LeaderboardRewardType::None;
  int coins = 0, crownPoints = 0;
};

class NoRewardLeaderboardDialog : public PresentableCanvas, public IPopupDialog {
 public:
  static NoRewardLeaderboardDialog* Show(std::function<void()> callback);
  void CloseDialog() override;
  void AnimatorDismiss() override { Dismiss(); }
  Ref<Label> userPlaceText, descriptionText;
  Ref<Button> done;
  FIELDS(PresentableCanvas, userPlaceText, descriptionText, done)

 protected:
  void FirstFrame() override;
};

// Crowns that fly to the peg of the crown track; then it walks on.
class CrownRewardParticle : public Component {
 public:
  Ref<engine::Particles> crownParticle;
  float timeToDestroy = 1.3f;
  FIELDS(Component, crownParticle, timeToDestroy)
  void EmitCrown(int crownPoints);

 private:
  engine::Routine Arrive(int crownPoints);
};

// Coins that a tournament has brought; they may still be on their way.
void CelebrateCoins(int coins, std::function<void()> done);
}
