#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
class DailyWheelController;

// One prize in its own light.
class CollectRewardItem : public Component {
 public:
  Ref<Object> rayTransform;
  Ref<Picture> rewardImage, panelRewardImage;
  Ref<Label> rewardText;
  float speedRottaton = 15;
  FIELDS(Component, rayTransform, rewardImage, panelRewardImage, rewardText, speedRottaton)

  void SetRewardImage(const std::string& sprite, bool isJackpot);
  void SetReward(int amount);
  void SetPanelRewardImage(const std::string& sprite) { panelRewardImage->art.name = sprite; }

 protected:
  void FirstFrame() override;
  void Frame() override;
};

// All prizes of a visit, side by side.
class DailyWheelDetailCollect : public Component {
 public:
  engine::View collectRewardItemTemplate;
  Ref<Tap> tapToDissmis;
  Ref<Object> rewardParent;
  std::vector<std::string> backPanelSprites;
  FIELDS(Component, collectRewardItemTemplate, tapToDissmis, rewardParent, backPanelSprites)

  void SetupRewardItem(const DailyWheelController& controller);
  void CreateRewardCollectItem(const std::string& spriteID, int amount, bool isJackpot, size_t index);
  void CloseRewardDialog();

 protected:
  void FirstFrame() override;
  void Sample() override;
};
}
