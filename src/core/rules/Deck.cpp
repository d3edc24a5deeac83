#include "core/rules/Deck.hpp"

namespace cribbage {
Ptr<CardCollection> Deck::NewStandardDeck(int count) {
  auto deck = CardCollection::Get();
  deck->Reserve(count * 52);
  for (; count > 0; --count)
    for (int suit = 0; suit < 4; ++suit)
      for (int rank = 1; rank <= 13; ++rank) deck->Add(New<PlayingCard>(rank, static_cast<PlayingCardSuit>(suit)));
  return deck;
}
}
