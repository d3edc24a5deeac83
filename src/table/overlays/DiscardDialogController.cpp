#include "table/overlays/DiscardDialogController.hpp"

#include "ads/AdManager.hpp"
#include "table/cards/CardFanController.hpp"
#include "table/cards/GameSceneCheme.hpp"
#include "table/tutorial/TutorialController.hpp"

namespace cribbage {
REGISTER(DiscardDialogController)

void DiscardDialogController::Created() {
  const auto& scheme = GameSceneCheme::Get().GetCardSchemeData();
  const bool banner = AdManager::CheckBannersActivated();
  Owner().scale = banner ? .8f : scheme.scaleCribPanel;
  Owner().place.pos.y = banner ? -80 : scheme.cribPanelY;
  confirmButton->clicked = [this] { ConfirmDiscard(); };
  confirmButton->Owner().SetActive(false);
  helpButton->clicked = [this] { ShowReference(); };
  ShowWhatBeginnersMiss();
  TutorialController::OnFinish().Add(*this, [this] { ShowWhatBeginnersMiss(); });
  close->clicked = fader->clicked = [this] { flipBack.Set(); };
  ShowHilightForSlot(-1);
}

// The guide says what to do, and lets no card be taken back.
void DiscardDialogController::ShowWhatBeginnersMiss() {
  const bool alone = TutorialController::IsFinish();
  helpButton->Owner().SetActive(alone);
  discardHint->SetActive(alone);
  titleLabel->Owner().SetActive(alone || !TutorialController::guidedTutorialController);
  for (auto& card : cards)
    if (card) card->SetButtonActive(true);
}

void DiscardDialogController::SetPlayer(int cribPlayer, int myPlayerId) {
  LogInfo("[DiscardDialog][SetPlayer] crib player: {}, my player: {}", cribPlayer, myPlayerId);
  titleLabel->text =
      cribPlayer == myPlayerId ? "Select two cards to\nsend to your crib" : "Select two cards to\nsend to their crib";
}

// Cards stay on the table's layer, where they lie above the slots.
void DiscardDialogController::PutInto(CardController& card, int slot, double seconds) {
  const Vec place = PlaceOnLayer(*card.Owner().Parent(), DropLocation(slot));
  const float scale = cardScale * Owner().scale;
  card.ClearAnimations();
  card.AnimateToPosition(place, seconds);
  card.AnimateToRotation(0, seconds);
  card.AnimateToScale(scale, seconds, [self = Ref(this), scale](CardController& landed) {
    if (self && self->Contains(landed) && !landed.IsDragging()) landed.SetScale(scale);
  });
}
void DiscardDialogController::AddInSlot(CardController& card, int slot) {
  if (slot < 0) return;
  card.SetHilightOnHover(false);
  cards.at(size_t(slot)) = card;
  PutInto(card, slot, .2);
  UpdateDialog();
}
void DiscardDialogController::Remove(CardController& card) {
  card.SetButtonActive(false);
  if (const int slot = SlotOf(card); slot >= 0) cards[size_t(slot)] = nullptr;
  UpdateDialog();
}
void DiscardDialogController::Rearrange() {
  for (int slot = 0; slot < 2; ++slot)
    if (auto* card = InSlot(slot)) PutInto(*card, slot, .2);
}
void DiscardDialogController::ClearSlots() {
  for (auto& card : std::array(cards))
    if (card && card->CardSelected) std::function(card->CardSelected)(*card);
}

void DiscardDialogController::UpdateDialog() {
  const bool full = Count() == 2;
  confirmButton->Owner().SetActive(full);
  for (auto& card : cards) {
    if (card) card->SetButtonActive(true);
    onSetCardToCribBoard(card.Get(), full);
  }
  if (full) TutorialController::GuidedTutorialStep_CribSend();
}
void DiscardDialogController::ConfirmDiscard() {
  if (Count() != 2 || PowerupManager::IsUsing()) return;
  sends = std::make_unique<Decision>();
  for (auto& card : cards) card->SetButtonActive(false);
  TutorialController::FinishCurrentHintStep();
  Dismiss();
}

int DiscardDialogController::Count() const { return int(bool(cards[0])) + int(bool(cards[1])); }
int DiscardDialogController::SlotOf(const CardController& card) const {
  return cards[0].Get() == &card ? 0 : cards[1].Get() == &card ? 1 : -1;
}
int DiscardDialogController::FirstEmptyCardSlot() const { return !cards[0] ? 0 : !cards[1] ? 1 : -1; }
void DiscardDialogController::ShowHilightForSlot(int slot) {
  for (size_t i = 0; i < hilights.size(); ++i) hilights[i]->SetActive(int(i) == slot);
}
void DiscardDialogController::Sample() {
  Show();
  SetPlayer(0, 0);
  for (Object* button : {&confirmButton->Owner(), &helpButton->Owner()}) button->SetActive(true);
}
}
