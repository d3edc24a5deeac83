#include "table/cards/CardFanController.hpp"

#include "engine/world.hpp"
#include "table/cards/CardFactory.hpp"

namespace cribbage {
using engine::Box;
REGISTER(CardFanController)

Vec PlaceOnLayer(const Object& layer, const Object& target) {
  const Vec size = target.Size();
  const Vec middle = target.ToScreen()({size.x / 2, size.y / 2});
  return layer.ToLocal(middle) - layer.Size() * .5f;
}

// All fans of a table stand in one rectangle with its cards.
Box CardFanController::Area() const {
  const Box rect = Owner().Rect();
  const Vec half = Owner().Parent()->Size() * .5f;
  return {rect.x - half.x, rect.y - half.y, rect.w, rect.h};
}

void CardFanController::DrawAhead(const CardCollection& coming, float raised) const {
  CardFactory::DrawAhead(coming, raised * cardScale * Owner().Parent()->ToScreen().Scale());
}

void CardFanController::UpdateLayout(int count) {
  const Box area = laidOutIn = Area();
  slotWidth = adjustInBounds && count > 0 ? std::min(spacing, area.w / float(count)) : spacing;
  const float width = slotWidth * float(count);
  const float start = alignment == CardAlignment::Left    ? area.x
                      : alignment == CardAlignment::Right ? area.x + area.w - width
                                                          : area.Center().x - width / 2;
  slots.resize(size_t(count));
  for (size_t i = 0; i < slots.size(); ++i) {
    const float fromMiddle = float(i) - float(count - 1) / 2;
    const float turn = bend * fromMiddle;
    slots[i] = {{start + (float(i) + .5f) * slotWidth,
                 area.Center().y + std::abs(turn) * slotWidth * .009f * std::abs(fromMiddle)},
                Owner().turn + turn};
  }
}

void CardFanController::Put(CardController& card, const Slot& slot, double seconds) {
  const Vec place = slot.center + ShiftOf(card);
  if (seconds > 0) {
    card.AnimateToRotation(slot.turn, seconds);
    card.AnimateToPosition(place, seconds);
    card.AnimateToScale(cardScale, seconds);
  } else {
    card.Owner().place.pos = place;
    card.Owner().turn = slot.turn;
    card.SetScale(cardScale);
  }
}

void CardFanController::Add(CardController& card, int index) {
  if (index < 0 || index >= Count())
    cards.push_back(card);
  else
    cards.insert(cards.begin() + index, card);
  card.SetScale(cardScale);
}
// As large as it is, so that it can shrink or grow on its way.
void CardFanController::TakeIn(CardController& card, int index) {
  const float scaleNow = card.Owner().scale;
  Add(card, index);
  card.Owner().scale = scaleNow;
}
void CardFanController::InsertInPlace(CardController& card, int index, double seconds) {
  TakeIn(card, index);
  UpdateLayout(Count());
  LayOneOverTheOther();
  for (size_t i = 0; i < cards.size(); ++i)
    if (cards[i]) cards[i]->ClearAnimations(), Put(*cards[i], slots[i], seconds);
}
void CardFanController::AddCard(CardController& card, Box rect, double seconds) {
  UpdateLayout(Count() + 1);
  TakeIn(card, GetPositionIndexForRect(rect));
  RearrangeCards(seconds);
}
void CardFanController::Remove(CardController& card) {
  card.ClearAnimations();
  std::erase_if(cards, [&](auto& other) { return other.Get() == &card; });
}
void CardFanController::Clear() {
  for (auto& card : cards)
    if (card) card->Destroy();
  cards.clear();
}
void CardFanController::SendAway(const std::function<Vec(const PlayingCard&)>& to, double seconds) {
  const Views leaving = std::exchange(cards, {});
  for (auto& card : leaving | std::views::reverse)  // each goes below all others
    if (card) card->ClearAnimations(), card->Leave(to(*card->Card()), seconds);
}
int CardFanController::IndexOf(const CardController& card) const {
  for (int i = 0; i < Count(); ++i)
    if (cards[size_t(i)].Get() == &card) return i;
  return -1;
}
CardController* CardFanController::ControllerForCard(const PlayingCard& card) const {
  for (auto& view : cards)
    if (view && view->Card()->Equals(card)) return view.Get();
  return nullptr;
}

// Each card shows its left corner, wherever it was put in.
void CardFanController::LayOneOverTheOther() const {
  for (auto& card : cards)
    if (card) card->BringToFront();
}
void CardFanController::RearrangeCards(double seconds, bool skipDraggingCards) {
  std::erase_if(cards, [](auto& card) { return !card; });
  Views placed;
  for (auto& card : cards)
    if (!skipDraggingCards || !card->IsDragging()) placed.push_back(card);
  UpdateLayout(int(placed.size()));
  for (size_t i = 0; i < placed.size(); ++i) {
    Object& card = placed[i]->Owner();
    placed[i]->ClearAnimations();  // they may have led elsewhere
    const Vec away = card.place.pos - slots[i].center - ShiftOf(*placed[i]);
    if (away.Length() < 1e-3f && card.turn == slots[i].turn && card.scale == cardScale) continue;
    Put(*placed[i], slots[i], seconds);
  }
  if (!skipDraggingCards) LayOneOverTheOther();
}

float Overlap(Box a, Box b) {
  const float w = std::min(a.x + a.w, b.x + b.w) - std::max(a.x, b.x),
              h = std::min(a.y + a.h, b.y + b.h) - std::max(a.y, b.y);
  return w > 0 && h > 0 ? w * h : 0;
}
int CardFanController::GetPositionIndexForRect(Box rect) const {
  int best = -1;
  float most = 0;
  for (size_t i = 0; i < slots.size(); ++i) {
    const Box slot{slots[i].center.x - slotWidth / 2, laidOutIn.y, slotWidth, laidOutIn.h};
    if (const float area = Overlap(rect, slot); area > most) most = area, best = int(i);
  }
  return best;
}

void CardFanController::RearrangeCardsForDrag(int emptyIndex) {
  Views resting;
  for (auto& card : cards)
    if (card && !card->IsDragging()) resting.push_back(card);
  UpdateLayout(int(resting.size()) + (emptyIndex >= 0));
  size_t slot = 0;
  for (auto& card : resting) {
    if (int(slot) == emptyIndex) ++slot;
    card->ClearAnimations();
    Put(*card, slots[slot++], .12);
  }
}
void CardFanController::OnCardDrag(CardController& card, Box rect, bool canDrop) {
  if (!canDrop) return RearrangeCards(.12, true);
  if (!Contains(card)) UpdateLayout(Count() + 1);
  RearrangeCardsForDrag(GetPositionIndexForRect(rect));
}
void CardFanController::OnCardDragEnded(CardController& card, Box rect) {
  const int from = IndexOf(card);
  if (from < 0) return;
  UpdateLayout(Count());
  if (const int to = GetPositionIndexForRect(rect); to >= 0 && to != from) {
    cards.erase(cards.begin() + from);
    cards.insert(cards.begin() + to, card);
  }
  RearrangeCards(.25);
}

// Follows its place when the screen changes, but for what a finger holds.
void CardFanController::Frame() {
  if (!cards.empty() && Area() != laidOutIn) RearrangeCards(0, true);
}
}
