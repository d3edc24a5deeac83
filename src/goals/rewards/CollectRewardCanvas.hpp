#pragma once
#include "goals/rewards/Reward.hpp"
#include "ui/PopupManager.hpp"
#include "ui/PresentableCanvas.hpp"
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
  void Sample() override { reward = New<CoinReward>(500); }

 private:
  Ptr<Reward> reward;
};

// The same in the queue of popups, which goes on once it is closed.
class CollectRewardController : public IUIPopup {
 public:
  CollectRewardController(Ptr<Reward> reward, std::function<void()> handler)
      : _reward(std::move(reward)), _handler(std::move(handler)) {}
  int GetPriority() const override { return 6; }
  void Initialize(IUIPopupManager& manager) override { manager.SetPopupWaitList(this); }
  std::optional<WaitForDialogResult> ShowPopup() override;

 private:
  Ptr<Reward> _reward;
  std::function<void()> _handler;
};

// The gift of a goal: its box opens, and what was in it rises.
class CollectDailyGoalRewardDialog : public PresentableCanvas {
 public:
  static CollectDailyGoalRewardDialog& Show(Ptr<Reward> reward, std::function<void()> handler);
  static ItemSpriteAssetIdConfig GetIconAssetIdByReward(RewardType rewardType);
  void Collect();

  Ref<Object> rewardContainer;
  Ref<Label> rewardLabel;
  Ref<Button> collect;
  FIELDS(PresentableCanvas, rewardContainer, rewardLabel, collect)

 protected:
  void FirstFrame() override;
  void Sample() override { reward = New<UndoPowerupReward>(3); }

 private:
  Ptr<Reward> reward;
};
class DailyGoalRewardItem : public Component {
 public:
  Ref<Picture> image;
  FIELDS(Component, image)
};
}
