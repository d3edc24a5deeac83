#pragma once
#include "core/rules/CardCollection.hpp"

namespace cribbage {
ENUMERATION(DeckType, Cribbage)

struct Deck {
  static Ptr<CardCollection> NewStandardDeck(int count);  // in order, the king of hearts on top
  static Ptr<CardCollection> DeckFromType(DeckType type) {
    return type == DeckType::Cribbage ? NewStandardDeck(1) : nullptr;
  }
};
}
