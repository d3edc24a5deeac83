#pragma once
#include "app/assets/AssetIds.hpp"
#include "goals/rewards/Reward.hpp"
#include "ui/DialogPopup.hpp"
#include "ui/widgets/CoinRewardLabel.hpp"

namespace cribbage {
class XPRewardControl : public Component {
 public:
  Ref<Label> _rewardLabel;
  FIELDS(Component, _rewardLabel)
  void SetReward(const Reward& bonus);
};

// One reward, large, until it is collected.
class CollectRewardCanvas : public PresentableCanvas {
 public:
  static CollectRewardCanvas& Show(Ptr<Reward> reward, std::function<void()> handler);
  void Collect();

  Ref<Object> coinReward, goldenHandReward;
  Ref<CoinRewardLabel> coinRewardLabel;
  Ref<XPRewardControl> xpReward;
  Ref<Button> collect;
  FIELDS(PresentableCanvas, coinReward, goldenHandReward, coinRewardLabel, xpReward, collect)

 protected:
  void FirstFrame() override;
  void Gone() override { CollectLeft(); }
  void Sample() override { reward = New<CoinReward>(500); }

 private:
  void CollectLeft();  // it is the player's, also when its scene ends before he has taken it
  Ptr<Reward> reward;
};

// The same in the queue of popups, which goes on once it is closed.
class CollectRewardController : public DialogPopup {
 public:
  CollectRewardController(Ptr<Reward> reward, std::function<void()> handler)
      : _reward(std::move(reward)), _handler(std::move(handler)) {}
  int GetPriority() const override { return 6; }

 private:
  PresentableCanvas* Open() override;
  Ptr<Reward> _reward;
  std::function<void()> _handler;
};

// The gift of a goal: its box opens, and what was in it rises.
class CollectDailyGoalRewardDialog : public PresentableCanvas {
 public:
  using Rewards = std::vector<Ptr<Reward>>;
  static CollectDailyGoalRewardDialog& Show(Rewards rewards, std::function<void()> handler);
  static ItemSpriteAssetIdConfig GetIconAssetIdByReward(RewardType rewardType);
  void Collect();

  Ref<Object> rewardContainer;
  Ref<Label> rewardLabel;
  Ref<Button> collect;
  FIELDS(PresentableCanvas, rewardContainer, rewardLabel, collect)

 protected:
  void FirstFrame() override;
  void Gone() override { CollectLeft(); }
  void Sample() override { rewards = {New<UndoPowerupReward>(3), New<GoldenHandReward>(2)}; }

 private:
  void CollectLeft();
  Rewards rewards;
};
class DailyGoalRewardItem : public Component {
 public:
  Ref<Picture> image;
  FIELDS(Component, image)
};
}
