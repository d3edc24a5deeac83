#include "core/rules/CountingUtilities.hpp"
#include "core/rules/Points.hpp"

namespace cribbage {
// With some starters no hand passes the filter; then the best one seen must do.
static constexpr int mostDeals = 20000;

Ptr<CardCollection> CountingUtilities::DealGoldenHand(int dealCount, CardCollection& deck,
                                                      const Ptr<PlayingCard>& starter, const Filter& filter) {
  if (deck.Count() < dealCount) throw std::out_of_range("a deck too small for a golden hand");
  auto hand = CardCollection::Get();
  CardCollection::Cards best;
  int bestPoints = -1;
  for (int deals = 0; deals < mostDeals; ++deals) {
    deck.Add(*hand);
    hand->Clear();
    deck.Shuffle();
    for (int i = 0; i < dealCount; ++i) hand->Add(deck.DealCard());
    if (filter(*hand, starter)) return hand;
    if (const int points = dealCount < 4 ? 0 : PointsOf(*hand, starter.get(), false); points > bestPoints)
      bestPoints = points, best.assign(hand->begin(), hand->end());
  }
  deck.Add(*hand);
  hand->Clear();
  for (auto& card : best) {
    deck.Remove(card);
    hand->Add(card);
  }
  return hand;
}

Ptr<GoldenHandMove> CountingUtilities::CreateGoldenHandMove(int dealCount, Ptr<CardCollection> deck,
                                                            const Filter& filter) {
  auto move = New<GoldenHandMove>();
  move->newDeck = std::move(deck);
  move->topCard = move->newDeck->DealCard();
  move->newHand = DealGoldenHand(dealCount, *move->newDeck, move->topCard, filter);
  if (move->topCard) move->topCard->isGolden = true;
  for (auto& card : *move->newHand) card->isGolden = true;
  return move;
}
Ptr<GoldenHandPlayMove> CountingUtilities::CreateGoldenHandPlayMove(int dealCount, const Ptr<PlayingCard>& topCard,
                                                                    Ptr<CardCollection> deck, const Filter& filter) {
  auto move = New<GoldenHandPlayMove>();
  move->newDeck = std::move(deck);
  move->newHand = DealGoldenHand(dealCount, *move->newDeck, topCard, filter);
  for (auto& card : *move->newHand) card->isGolden = true;
  return move;
}
}
