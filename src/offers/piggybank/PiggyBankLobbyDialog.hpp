#pragma once
#include "offers/piggybank/PiggyBankDialog.hpp"
#include "ui/widgets/CountdownTimer.hpp"

namespace cribbage {
// How much is in the pig, from when on it can be bought, and what that costs.
class PiggyBankLobbyDialog : public PiggyBankDialog {
 public:
  static PiggyBankLobbyDialog& Show(std::function<void()> handler);
  static bool CheckToShow();  // by itself: once, with the player's first pig

  Ref<Slider> bankFillingProgress;
  Ref<Label> maxCointText, minCoinText, infoText, priceText, priceDisableButtonText, currentCoinAmountText;
  Ref<Button> activeButtonPurchase, disableButtonPurchase, close;
  Ref<Tap> howToUse;
  Ref<Object> minCointTransformPosition, full;
  Ref<CountdownTimer> countdownTimer;
  FIELDS(PiggyBankDialog, bankFillingProgress, maxCointText, minCoinText, infoText, priceText, priceDisableButtonText,
         currentCoinAmountText, activeButtonPurchase, disableButtonPurchase, close, howToUse, minCointTransformPosition,
         full, countdownTimer)

 protected:
  void FirstFrame() override;
  void Frame() override;

 private:
  void Fill();
  void PurchasePiggyBank();
  void ShowHowToUsePopup();
  bool isTimeWatched = false;
};
using PiggyBankLobbyPopup = PiggyBankPopup<PiggyBankLobbyDialog, 6>;
}
