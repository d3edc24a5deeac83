#pragma once
#include "offers/piggybank/PiggyBankDialog.hpp"

namespace cribbage {
// The pig is paid for. One tap breaks it, and its coins fly into the purse.
class PiggyBankCollectDialog : public PiggyBankDialog {
 public:
  static PiggyBankCollectDialog& Show(std::function<void()> handler);
  static bool CheckToShow();

  Ref<Machine> piggyAnimator;
  Ref<Object> topTitleCanvasGroup, flyCoinsTransform, full;
  Ref<Label> amount;
  Ref<Button> collectButton;
  FIELDS(PiggyBankDialog, piggyAnimator, topTitleCanvasGroup, flyCoinsTransform, full, amount, collectButton,
         &PiggyBankCollectDialog::MoveCoinsToDest)
  void CollectButtonPress();
  void MoveCoinsToDest();

 protected:
  void FirstFrame() override;
  void Gone() override;

 private:
  void BreakOpen(int coins);
  void Refused();
  void Land(int coins);
  engine::Routine AwaitAnswer();
  engine::Routine Leave();
  int inAir = 0, flying = 0;  // coins that the purse doesn't show yet, and their pictures
  bool isAwaited = false;
};
using PiggyBankCollectPopup = PiggyBankPopup<PiggyBankCollectDialog, 8>;

// One of the coins that fly to the purse.
class MoveCanvasItemToPosition : public Component {
 public:
  void MoveItemToPosition(Vec destination, double moveTime, std::function<void()> callback);
};
}
