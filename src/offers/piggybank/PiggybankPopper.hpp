#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// The pig on the lobby's table. The coins of the last game fall in once the lobby's dialogs have gone.
class PiggybankPopper : public Component {
 public:
  Ref<Label> coinAmountText;
  Ref<Object> piggyBankFullObject;
  Ref<Machine> piggyAnimator;
  FIELDS(Component, coinAmountText, piggyBankFullObject, piggyAnimator, &PiggybankPopper::SetPopperFull)
  void SetTotalCoinAmount();
  void SetPopperFull();
  void AnimationEndCall();

 protected:
  void Created() override;
  void FirstFrame() override;

 private:
  void SetPoperData();
  void ShowCoins(int coins);
  engine::Routine Run();
  static void ShowPiggyBankLobby();
  bool isPopperActive = false;
};
}
