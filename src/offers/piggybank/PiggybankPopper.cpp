#include "offers/piggybank/PiggybankPopper.hpp"

#include "app/NotificationManager.hpp"
#include "app/SoundManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "engine/tween.hpp"
#include "offers/piggybank/PiggyBankCollectDialog.hpp"
#include "offers/piggybank/PiggyBankLobbyDialog.hpp"
#include "offers/piggybank/PiggyBankManager.hpp"

namespace cribbage {
REGISTER(PiggybankPopper)

void PiggybankPopper::Created() {
  for (auto change : {PiggyBankManager::PIGGY_BANK_READY, PiggyBankManager::PIGGY_BANK_UPDATE})
    NotificationManager::AddObserver(this, change, &PiggybankPopper::SetPoperData);
  Owner().SetActive(PiggyBankManager::PbCustomData());
}
void PiggybankPopper::FirstFrame() {
  Owner().Get<Tap>()->clicked = &PiggybankPopper::ShowPiggyBankLobby;
  SetPoperData();
}
void PiggybankPopper::ShowPiggyBankLobby() {
  if (PiggyBankManager::CanBreakOpen())
    PopupManager::ShowPopup(New<PiggyBankCollectPopup>(), true);
  else
    PopupManager::ShowPopup(New<PiggyBankLobbyPopup>(), true);
}

void PiggybankPopper::SetPoperData() {
  const auto* bank = PiggyBankManager::PbCustomData();
  Owner().SetActive(bank);
  if (!bank) isPopperActive = false;
  if (!bank || isPopperActive) return;
  ShowCoins(bank->TotalReward - bank->LastAddedReward);
  if (ActiveAndEnabled()) StartRoutine(Run());
}
void PiggybankPopper::ShowCoins(int coins) {
  const auto* bank = PiggyBankManager::PbCustomData();
  coinAmountText->text = FormatText("{0:N0}", {coins});
  piggyBankFullObject->SetActive(bank && coins >= bank->Max);
}
engine::Routine PiggybankPopper::Run() {
  constexpr double kDelay = .5;
  isPopperActive = true;
  co_await engine::Seconds(kDelay);
  co_await engine::Until([] { return !PopupManager::IsActive(); });
  co_await engine::Seconds(kDelay);
  const auto* bank = PiggyBankManager::PbCustomData();
  const bool hasCome = PiggyBankManager::IsPiggyBankRewardsCalculated();
  if (bank && bank->IsFull())
    piggyAnimator->Set(hasCome ? "CoinInFull" : "IsShake", true);
  else if (hasCome)
    piggyAnimator->Set("CoinIn");
  else
    AnimationEndCall();
}
void PiggybankPopper::SetTotalCoinAmount() {
  const auto* bank = PiggyBankManager::PbCustomData();
  if (!bank || bank->LastAddedReward == 0) return;
  SoundManager::PlaySound("pb_coin_in");
  const int last = bank->LastAddedReward, before = bank->TotalReward - last;
  engine::Animate(*this, .5, [=, this](float t) {
    coinAmountText->text = FormatText("{0:N0}", {before + int(float(last) * t)});
  }).After(.5);
}
void PiggybankPopper::AnimationEndCall() {
  piggyAnimator->Set("IsShake", false);
  piggyAnimator->Reset("CoinIn");
  PiggyBankManager::ResetlastAddedCoin();
  isPopperActive = false;
  if (const auto* bank = PiggyBankManager::PbCustomData()) ShowCoins(bank->TotalReward);
}
void PiggybankPopper::SetPopperFull() {
  piggyAnimator->Set("CoinInFull", false);
  const auto* bank = PiggyBankManager::PbCustomData();
  piggyBankFullObject->SetActive(bank && bank->IsFull());
}

class PiggyBankAnimationEndState : public engine::StateBehaviour {
  void Entered(Machine&) override {
    if (auto* popper = Owner().GetInParents<PiggybankPopper>()) popper->SetTotalCoinAmount();
  }
  void Left(Machine&) override {
    if (auto* popper = Owner().GetInParents<PiggybankPopper>()) popper->AnimationEndCall();
  }
};
REGISTER(PiggyBankAnimationEndState)
}
