#include "offers/piggybank/UIPiggyBankGameOver.hpp"

#include "app/SoundManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "engine/tween.hpp"
#include "offers/piggybank/PiggyBankManager.hpp"

namespace cribbage {
REGISTER(UIPiggyBankGameOver)

void UIPiggyBankGameOver::Created() { Owner().SetActive(PiggyBankManager::IsPiggyBankRewardsCalculated()); }
void UIPiggyBankGameOver::FirstFrame() {
  const auto* bank = PiggyBankManager::PbCustomData();
  if (!bank) return;
  added = bank->LastAddedReward, total = bank->TotalReward, most = std::max(1, bank->Max);
  addCointText->text = FormatText("+{0:N0} <coin>", {added});
  maxCointText->text = FormatText("{0:N0}", {bank->Max});
  minCoinText->text = FormatText("{0:N0}", {bank->Min});
  totalCointText->text = FormatText("{0:N0}", {total - added});
  bankFillingProgress->value = float(total - added) / float(most);
  minCointTransformPosition->place.pos.x = bankFillingProgress->Owner().Size().x * float(bank->Min) / float(most);
}
void UIPiggyBankGameOver::StartCoinInAnimation() {
  piggyAnimatorController->Set("CoinIn");
  SoundManager::PlaySound("pb_coin_in");
  engine::Animate(*this, .5, [this](float t) {
    totalCointText->text = FormatText("{0:N0}", {total - added + int(float(added) * t)});
  }).After(.3);
}
void UIPiggyBankGameOver::PiggyBankAnimationComplete() { StartRoutine(Fill()); }
engine::Routine UIPiggyBankGameOver::Fill() {
  co_await engine::Seconds(.5);
  co_await engine::Change(*this, bankFillingProgress->value, float(total) / float(most), 1);
  co_await engine::Seconds(1);
  piggyPopupAnimatorController->Set("Trig-Dismiss");
}

class PiggyBankPopupAnimationBehavior : public engine::StateBehaviour {
  void Entered(Machine&) override {
    if (auto* panel = Owner().GetInParents<UIPiggyBankGameOver>()) panel->StartCoinInAnimation();
  }
};
REGISTER(PiggyBankPopupAnimationBehavior)
class PiggyBankAnimationBeahvior : public engine::StateBehaviour {
  void Entered(Machine&) override {
    if (auto* panel = Owner().GetInParents<UIPiggyBankGameOver>()) panel->PiggyBankAnimationComplete();
  }
};
REGISTER(PiggyBankAnimationBeahvior)
}
