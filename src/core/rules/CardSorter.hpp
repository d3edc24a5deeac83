#pragma once
#include "core/rules/CardCollection.hpp"

namespace cribbage {
struct CardSorter {
  static void SortingHand(CardCollection& playerCardCollection);  // for players who get their hands sorted
};
}
