#include "core/rules/Moves.hpp"

#include "core/rules/CountMove.hpp"
#include "core/rules/PowerupMoves.hpp"

namespace cribbage {
DealMove::DealMove(int seats) : Move(MoveType::Deal) {
  for (int seat = 0; seat < seats; ++seat) DealtCards.push_back(CardCollection::Get());
}
void DealMove::Fields(Archive& a) {
  Move::Fields(a);
  a("Deck", Deck), a("DealtCards", DealtCards), a("CribCard", CribCard);
}

int CountMove::TotalPoints() const {
  int total = 0;
  for (auto& record : explanation) total += record->points;
  return total;
}
void CountMove::Fields(Archive& a) {
  ScoredMove::Fields(a);
  a("Autocount", Autocount), a("isCrib", isCrib), a("Cards", Cards);
  a("PointAdjustment", PointAdjustment), a("Penalty", Penalty);
}

void GoldenHandMove::Fields(Archive& a) {
  Move::Fields(a);
  a("returnedCards", returnedCards), a("newHand", newHand), a("newDeck", newDeck);
  a("topCard", topCard), a("prevHand", prevHand);
}
void GoldenHandPlayMove::Fields(Archive& a) {
  Move::Fields(a);
  a("newHand", newHand), a("newDeck", newDeck), a("prevHand", prevHand);
}
}
