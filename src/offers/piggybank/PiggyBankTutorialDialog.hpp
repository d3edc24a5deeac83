#pragma once
#include "offers/piggybank/PiggyBankDialog.hpp"
#include "ui/widgets/CountdownTimer.hpp"

namespace cribbage {
// How the pig works, in three pictures.
class PiggyBankTutorialDialog : public PiggyBankDialog {
 public:
  static PiggyBankTutorialDialog& Show(std::function<void()> handler);
  Ref<Button> close, done;
  FIELDS(PiggyBankDialog, close, done)

 protected:
  void FirstFrame() override;

 private:
  void ShowPiggyBankLobby();
};

// A first pig presents itself.
class PiggyBankIntroDialog : public PiggyBankDialog {
 public:
  static void Show(std::function<void()> handler);  // at once when there is nothing to present
  Ref<Label> introText;
  Ref<CountdownTimer> countdownTimer;
  Ref<Button> howToUse;
  FIELDS(PiggyBankDialog, introText, countdownTimer, howToUse)

 protected:
  void FirstFrame() override;

 private:
  void ShowHowToUsePopup();
};
}
