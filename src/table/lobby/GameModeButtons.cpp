#include "table/lobby/GameModeButtons.hpp"

#include "app/AppController.hpp"
#include "app/AppManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "progression/PurchaseConfirmationDialog.hpp"
#include "progression/UnlockGameModeManager.hpp"
#include "store/ClubSubscriptionManager.hpp"
#include "store/CurrencyManager.hpp"
#include "store/UIStoreManager.hpp"
#include "table/lobby/MainMenuController.hpp"
#include "ui/ErrorCanvas.hpp"

namespace cribbage {
REGISTER(GameModeActiveButton)
REGISTER(GameModeExpButton)
REGISTER(GameModePurchaseButton)
REGISTER(GameModeSubscriptionButton)

void GameModeActiveButton::FirstFrame() {
  if (gameMode == GameMode::Multiplayer) return;
  const bool resumes = AppManager::InProgressSavedGameMode() == gameMode;
  playNow->Owner().SetActive(!resumes);
  resumeGame->Owner().SetActive(resumes);
  resumeGame->clicked = [] { AppController::ResumeSavedGame(); };
  playNow->clicked = [this] { MainMenuController::SafeLoadNewGameWithGameType(gameMode); };
  if (_subscriptionClub)
    _subscriptionClub->SetActive(ClubSubscriptionManager::HasBenefit(EnumSubscriptionBenefit::GameModesUnlock));
}

void GameModeExpButton::FirstFrame() {
  level->text = FormatText("Level {0}", {UnlockGameModeManager::UnlockLevel(gameMode)});
}

void GameModeSubscriptionButton::FirstFrame() {
  Owner().GetInChildren<Button>()->clicked = [] { ClubSubscriptionManager::ShowOffer(); };
}

void GameModePurchaseButton::FirstFrame() {
  purchaseId = PurchaseManager::GetPurchaseIdentifier(gameMode);
  purchaseButton->clicked = [this] { Purchase(); };
  ShowPrice();
  for (auto* perk : {"perk:created", "perk:expired"})
    NotificationManager::AddObserver(this, perk, &GameModePurchaseButton::ShowPrice);
}
void GameModePurchaseButton::ShowPrice() {
  PurchaseManager::GetCatalogItem(purchaseId, [self = Ref(*this)](const CatalogItem* item) {
    if (!self || !item) return;
    self->price->text = FormatText("<coin> {0:N0}", {PurchaseManager::CostForQuantity(item, 1)});
    if (self->discount) self->discount->SetActive(PurchaseManager::IsDiscountedItem(item));
  });
}

std::function<void()> GameModePurchaseButton::Enabler() {
  return [button = purchaseButton] {
    if (button) button->interactable = true;
  };
}

void GameModePurchaseButton::Purchase() {
  purchaseButton->interactable = false;
  activityOverlay = ActivityOverlay::Show();
  waits = true;
  StartRoutine(GiveUpLater(++attempts));
  PurchaseManager::GetCatalogItem(purchaseId, [self = Ref(*this), attempt = attempts](const CatalogItem* item) {
    if (!self || attempt != self->attempts || !std::exchange(self->waits, false)) return;  // too late
    if (self->activityOverlay) self->activityOverlay->Dismiss();
    self->Offer(item);
  });
}
engine::Routine GameModePurchaseButton::GiveUpLater(int attempt) {
  constexpr double kPatience = 10;
  co_await engine::Seconds(kPatience);
  if (attempt != attempts || !std::exchange(waits, false)) co_return;
  if (activityOverlay) activityOverlay->Dismiss();
  ErrorCanvas::ShowOfflineConnection("StoreButton", "no answer", Enabler());
}

// The card may change its face before the catalogue has answered.
void GameModePurchaseButton::Disabled() {
  if (!std::exchange(waits, false)) return;
  if (activityOverlay) activityOverlay->Dismiss();
  Enabler()();
}

void GameModePurchaseButton::Offer(const CatalogItem* item) {
  if (!item) {
    ErrorCanvas::ShowOfflineConnection("GameModePurchaseButton", "item null", Enabler());
  } else if (CurrencyManager::HasSufficientFunds(item, 1)) {
    PurchaseConfirmationDialog::Show(
        *item, [self = Ref(*this), enable = Enabler()](bool confirmed) { confirmed&& self ? self->Buy() : enable(); });
  } else {
    const auto missing = CurrencyManager::GetAdditionalCoinsRequired(item, 1);
    const auto message = FormatText("You need {0} more coins", {missing});
    PopupManager::ShowPopup(UIStoreManager::ShowQuickStore("GameType", message, Enabler()));
  }
}
// The card shows its new face when it hears of the purchase.
void GameModePurchaseButton::Buy() {
  PurchaseManager::Purchase(purchaseId, 1, "MainMenu", Name(gameMode), [enable = Enabler()](PurchaseResult result) {
    if (!result.isSuccess) ErrorCanvas::Show(result.ErrorMessage, enable);
  });
}
}
