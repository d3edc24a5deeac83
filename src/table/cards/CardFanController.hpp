#pragma once
#include "core/rules/CardCollection.hpp"
#include "table/cards/CardController.hpp"

namespace cribbage {
ENUMERATION(CardAlignment, Left, Center, Right)

// Lays cards side by side over its own rectangle. The cards stand on the table, not below it.
class CardFanController : public Component {
 public:
  CardAlignment alignment = CardAlignment::Center;
  float spacing = 40, cardScale = 1;
  bool adjustInBounds = false;
  float bend = 0;  // degrees between neighbours, as cards lie in a hand
  FIELDS(Component, alignment, spacing, cardScale, adjustInBounds, bend)

  using Views = std::vector<Ref<CardController>>;
  const Views& Cards() const { return cards; }
  int Count() const { return int(cards.size()); }
  void Add(CardController& card, int index = -1);
  void AddInPlace(CardController& card, double seconds) { InsertInPlace(card, -1, seconds); }
  void InsertInPlace(CardController& card, int index, double seconds);
  void AddCard(CardController& card, engine::Box rect, double seconds);  // where it was dropped
  void Remove(CardController& card);
  void Clear();  // destroys the views
  // Each card glides to a place of its own and is gone.
  void SendAway(const std::function<Vec(const PlayingCard&)>& to, double seconds);
  bool Contains(const CardController& card) const { return IndexOf(card) >= 0; }
  int IndexOf(const CardController& card) const;
  CardController* ControllerForCard(const PlayingCard& card) const;

  void RearrangeCards(double seconds = 0, bool skipDraggingCards = false);
  // The table tells where a card is dragged; the fan makes room while it may be dropped.
  void OnCardDrag(CardController& card, engine::Box rect, bool canDrop);
  void OnCardDragEnded(CardController& card, engine::Box rect);
  void DrawAhead(const CardCollection& coming, float raised = 1) const;  // before they lie here
  engine::Box Area() const;                                              // in the table's units, from its middle
  Vec PositionForCardAtIndex(int index) const { return slots.at(size_t(index)).center; }

 protected:
  void Frame() override;
  struct Slot {
    Vec center;
    float turn = 0;
  };
  void UpdateLayout(int count);
  void Put(CardController& card, const Slot& slot, double seconds);
  virtual Vec ShiftOf(const CardController&) const { return {}; }  // from its slot

 private:
  int GetPositionIndexForRect(engine::Box rect) const;
  void RearrangeCardsForDrag(int emptyIndex);
  void TakeIn(CardController& card, int index);
  void LayOneOverTheOther() const;
  Views cards;
  std::vector<Slot> slots;
  float slotWidth = 0;
  engine::Box laidOutIn;
};

float Overlap(engine::Box a, engine::Box b);  // the area that both cover

// The target's middle as a card's position, which counts from the middle of the layer of cards.
Vec PlaceOnLayer(const Object& layer, const Object& target);
}
