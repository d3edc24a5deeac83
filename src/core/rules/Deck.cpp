#include "core/rules/Deck.hpp"

namespace cribbage {
Ptr<CardCollection> Deck::NewStandardDeck(int count) {
  CardCollection::Cards cards;
  cards.reserve(static_cast<size_t>(count) * 52);
  for (int deck = 0; deck < count; ++deck)
    for (int suit = 0; suit < 4; ++suit)
      for (int rank = 1; rank <= 13; ++rank)
        cards.push_back(New<PlayingCard>(rank, static_cast<PlayingCardSuit>(suit)));
  return New<CardCollection>(std::move(cards));
}
}
