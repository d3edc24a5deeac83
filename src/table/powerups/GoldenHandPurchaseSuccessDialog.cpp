#include "table/powerups/GoldenHandPurchaseSuccessDialog.hpp"

#include "app/NotificationManager.hpp"
#include "app/SoundManager.hpp"
#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/utils/Extensions.hpp"
#include "engine/tween.hpp"
#include "progression/PowerupManager.hpp"
#include "store/ui/PurchaseSuccessDialog.hpp"
#include "table/look/CardPicture.hpp"

namespace cribbage {
REGISTER(GoldenHandPurchaseSuccessDialog)
SCREEN(celebration, "golden hands were bought") { GoldenHandPurchaseSuccessDialog::Show({}); }

void GoldenHandPurchaseSuccessDialog::Show(std::function<void(bool)> handler) {
  auto* dialog = LoadView<GoldenHandPurchaseSuccessDialog>(AssetTypeConfig::GeneralUIView,
                                                           GeneralUIAssetId::GoldenHandPurchaseSuccessDialog);
  if (handler) dialog->completionHandler = [handler = std::move(handler)] { handler(true); };
}
void GoldenHandPurchaseSuccessDialog::FirstFrame() {
  Owner().Get<Tap>()->clicked = [this] { Dismiss(); };
  StartRoutine(Deal());
}

// As cards lie in a hand; many of them closer together.
void GoldenHandPurchaseSuccessDialog::Rearrange(double seconds) {
  constexpr float kApart = 150, kBend = 5;
  const float apart = std::min(kApart, cardSpawnLocation->Size().x / float(std::max<size_t>(1, cards.size())));
  for (size_t i = 0; i < cards.size(); ++i) {
    const float from = float(i) - float(cards.size() - 1) / 2;
    engine::Move(*cards[i], {from * apart, from * from * 5}, seconds);
    engine::Turn(*cards[i], from * kBend * apart / kApart, seconds);
  }
}

engine::Routine GoldenHandPurchaseSuccessDialog::Deal() {
  const int owned = PowerupManager::GetBalance(PowerupType::GoldenHand);
  const auto show = [&](int arrived) {
    label->text = std::to_string(arrived);
    NotificationManager::PostNotification(this, PowerupManager::BalanceUpdatedNotification(PowerupType::GoldenHand),
                                          arrived);
  };
  label->text = "0";
  co_await engine::NextFrame();
  for (int i = 0; i < owned; ++i)
    cards.emplace_back(engine::Make<CardPicture>("GoldenCard", *cardSpawnLocation).Owner());
  Rearrange(1);
  co_await engine::Seconds(1);
  co_await engine::Until([this] { return startDeal; });
  while (!cards.empty()) {
    const auto card = cards.back();
    cards.pop_back();
    engine::MoveOnScreen(*card, destinationLocation->Bounds().Center(), cardMoveDuration);
    engine::Scale(*card, minCardScale, cardMoveDuration);
    co_await engine::Seconds(.4 * cardMoveDuration);
    SoundManager::PlaySound("goldCardAdded");
    show(owned - int(cards.size()));
    engine::Fade(*card, 0, .6 * cardMoveDuration).Then([card] {
      if (card) card->Destroy();
    });
    Rearrange(cardCollapseDuration);
  }
  co_await engine::Seconds(.6 * cardMoveDuration);
  Owner().Get<Machine>()->Set("Trig-Dismiss");
}
void GoldenHandPurchaseSuccessDialog::Dismiss() {
  const auto type = PowerupType::GoldenHand;  // all have arrived now, also when the player didn't wait
  NotificationManager::PostNotification(this, PowerupManager::BalanceUpdatedNotification(type),
                                        PowerupManager::GetBalance(type));
  PresentableCanvas::Dismiss();
}

class StartGoldenHandDealAnimationBehavior : public engine::StateBehaviour {
  void Left(Machine&) override {
    if (auto* dialog = Owner().GetInParents<GoldenHandPurchaseSuccessDialog>())
      dialog->StartDeal();
    else if (auto* bought = Owner().GetInParents<PurchaseSuccessDialog>())
      bought->StartAnimation();
  }
};
REGISTER(StartGoldenHandDealAnimationBehavior)
}
