#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// One field of the wheel with its prize.
class SpinWheelSector : public Component {
 public:
  Ref<Picture> rewardImage, takedCheckPanelImage, shadowImage;
  Ref<Object> checkBoxObject, checkImgTransform;
  Ref<Label> rewardAmountLabel;
  bool rewarded = false;
  FIELDS(Component, rewardImage, rewardAmountLabel, takedCheckPanelImage, shadowImage, checkBoxObject,
         checkImgTransform)

  void SetSprite(const std::string& sprite) { rewardImage->art.name = sprite; }
  void SetReward(const std::string& text) { rewardAmountLabel->text = text; }
  void SetRewardTakedState(bool state);
  void SetActiveShadow(bool active);
};
}
