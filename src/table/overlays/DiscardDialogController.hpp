#pragma once
#include "progression/PowerupManager.hpp"
#include "table/cards/CardController.hpp"
#include "ui/DialogController.hpp"

namespace cribbage {
// Two slots for the cards that go to the crib.
class DiscardDialogController : public DialogController {
 public:
  // Each slot's card or none, and whether both are full, whenever that changes.
  static inline engine::Signal<CardController*, bool> onSetCardToCribBoard;

  void SetPlayer(int cribPlayer, int myPlayerId);
  void Add(CardController& card) { AddInSlot(card, FirstEmptyCardSlot()); }
  void AddInSlot(CardController& card, int slot);
  void Remove(CardController& card);
  void Rearrange();
  void ClearSlots();
  void ConfirmDiscard();
  void ShowReference() { flipToCheatSheet.Set(); }  // what scores
  int Count() const;
  int SlotOf(const CardController& card) const;  // -1 when it is in none
  bool Contains(const CardController& card) const { return SlotOf(card) >= 0; }
  CardController* InSlot(int slot) const { return cards.at(size_t(slot)).Get(); }
  Object& DropLocation(int slot) const { return *dropLocations.at(size_t(slot)); }
  void ShowHilightForSlot(int slot);  // -1: for none

 private:
  void Created() override;
  void Sample() override;
  int FirstEmptyCardSlot() const;
  void UpdateDialog();
  void ShowWhatBeginnersMiss();
  void PutInto(CardController& card, int slot, double seconds);
  Ref<Label> titleLabel;
  Ref<Button> confirmButton;
  Ref<Tap> helpButton, close, fader;
  Ref<Object> discardHint;
  Trigger flipToCheatSheet{"Trig-FlipToCheatSheet"}, flipBack{"Trig-FlipBack"};
  std::vector<Ref<Object>> dropLocations, hilights;
  float cardScale = .5f;
  FIELDS(DialogController, titleLabel, confirmButton, helpButton, discardHint, close, fader, flipToCheatSheet, flipBack,
         dropLocations, hilights, cardScale)
  std::array<Ref<CardController>, 2> cards;
  std::unique_ptr<Decision> sends;
};
}
