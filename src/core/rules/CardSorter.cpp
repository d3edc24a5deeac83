#include "core/rules/CardSorter.hpp"

#include "core/rules/GameServices.hpp"

namespace cribbage {
void CardSorter::SortingHand(CardCollection& playerCardCollection) {
  if (!Services().CardSorting()) return;
  CardCollection sorted(playerCardCollection);
  sorted.Sort(CardSort::RankSuit);
  playerCardCollection.SetCardList({sorted.begin(), sorted.end()});
}
}
