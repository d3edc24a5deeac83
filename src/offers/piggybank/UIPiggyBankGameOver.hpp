#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// In a corner of the summary the pig takes what the game has brought, and goes again by itself.
class UIPiggyBankGameOver : public Component {
 public:
  Ref<Machine> piggyAnimatorController, piggyPopupAnimatorController;
  Ref<Slider> bankFillingProgress;
  Ref<Label> maxCointText, minCoinText, addCointText, totalCointText;
  Ref<Object> minCointTransformPosition;
  FIELDS(Component, piggyAnimatorController, piggyPopupAnimatorController, bankFillingProgress, maxCointText,
         minCoinText, addCointText, totalCointText, minCointTransformPosition)
  void StartCoinInAnimation();
  void PiggyBankAnimationComplete();

 protected:
  void Created() override;
  void FirstFrame() override;

 private:
  engine::Routine Fill();
  int added = 0, total = 0, most = 1;
};
}
