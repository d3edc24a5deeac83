#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
class ActiveAchievementItem;

// The look of a box: it falls, waits, opens and leaves.
class PrizeBoxCanvasView : public Component {
 public:
  void SetupReward(const std::string& rewardItemID);

  Ref<Picture> rewardImage;
  Ref<Label> rewardAmountText;
  Trigger moveIn{"MoveIn"}, open{"Open"}, moveOut{"MoveOut"};
  FIELDS(Component, rewardImage, rewardAmountText, moveIn, open, moveOut)

 protected:
  void Sample() override { moveIn.Set(), open.Set(); }
};

// A tier's prize. The box waits until the back end has granted it.
class PrizeBoxStateView : public PresentableCanvas {
 public:
  static void Show(const ActiveAchievementItem& item);
  static void ShowPrize(const std::string& look, const std::string& itemId);  // to look at: it brings nothing

  Ref<Object> looks;
  Ref<Button> collectButton;
  Trigger moveIn{"MoveIn"}, open{"Open"}, moveOut{"MoveOut"};
  FIELDS(PresentableCanvas, looks, collectButton, moveIn, open, moveOut)

 protected:
  void Created() override;
  void Sample() override;
  void Gone() override { completionHandler = {}; }  // what would follow belongs to this scene

 private:
  static PrizeBoxStateView& Enter(const std::string& look);
  void RequestForPrize(const ActiveAchievementItem& item);
  void OpenWith(const std::string& itemId);
  engine::Routine GiveUpAfter(double seconds);
  engine::Routine Exit();
  void Fail(const std::string& message);

  Ref<PrizeBoxCanvasView> currentPrizeBoxCanvasView;
  bool isWaiting = false;
};
}
