/*
 * Picks the indices of two cards to lay into the crib, with more care the higher the level. The
 * constructor sorts the hand into buckets by counting value, adds up its sums and then gives each
 * card a weight. Choose takes the two lightest cards and, from level 5 on, lets ForOwnCrib replace
 * them if the crib is the player's own. The hand is only viewed, not copied, so it must stay
 * unchanged while the object is in use.
 */
#include "core/ai/DiscardChoice.hpp"

#include "base/random.hpp"
#include "core/rules/CountingUtilities.hpp"

namespace cribbage {
DiscardChoice::DiscardChoice(Cards cards, const Ptr<PlayingCard>& starter, int level, bool ownCrib)
    : cards(cards), starter(starter), level(level), ownCrib(ownCrib) {
  for (size_t i = 0; i < cards.size(); ++i) {
    Bucket& bucket = buckets.at(static_cast<size_t>(cards[i]->Value()));
    ++bucket.count, bucket.last = i;
    all = all + SumOf(*cards[i]);
  }
  // The buckets and the sum must be complete by now, because WeightByCount reads both.
  weights.reserve(cards.size());
  for (size_t i = 0; i < cards.size(); ++i) weights.push_back(level <= 3 ? WeightByRank(i) : WeightByCount(i));
}

DiscardChoice::Pair DiscardChoice::Choose() const {
  if (cards.size() < 3) return {0, 1};
  if (level < 5) return Lightest(false);
  return ownCrib ? ForOwnCrib(Lightest(false)) : Lightest(true);
}

int DiscardChoice::WeightByRank(size_t i) const {
  const PlayingCard& card = *cards[i];
  // Level 2 draws again for each card, so within one hand some cards may see their neighbours and
  // others not.
  const bool seesNeighbours = level == 3 || (level == 2 && Rng().Range(0., 1.) <= .5);
  // At level 3, the hand 5 5 6 K 2 9 gives each five 110, the king 20, the six 10 and the others
  // 0, so 2 and 9 go.
  int weight = card.rank == 5 ? 100 : 0;
  for (size_t j = 0; j < cards.size(); ++j) {
    if (j == i) continue;
    const int rank = cards[j]->rank;
    if (card.rank >= 10 && rank == 5) weight += 10;
    if (rank == card.rank) weight += 5;
    if (seesNeighbours && std::abs(rank - card.rank) == 1) weight += 5;
  }
  return weight;
}

int DiscardChoice::WeightByCount(size_t i) const {
  const int rank = cards[i]->rank;
  // The more the others score without this card, the lighter it is: leaving 12 points gives 17,
  // leaving 4 gives 25.
  return (rank == 5 ? 31 : 29) - CountWithout(i) + (rank == 11) + (rank >= 10 && Has(5));
}

int DiscardChoice::CountWithout(size_t i) const {
  if (cards.size() == 6 && !starter) {
    const CardSum five = all - SumOf(*cards[i]);
    // The last remaining card is taken out once more, which is card 4 when card 5 is the one left
    // out.
    return PointsOfFive(five, five - SumOf(*cards[i == 5 ? 4 : 5]));
  }
  // Too few cards to count; the weights then differ only by what WeightByCount adds for ranks.
  if (cards.size() < 5) return 0;
  CardCollection others(CardCollection::Cards(cards.begin(), cards.end()));
  // Dealt from a copy, so the player's hand keeps its cards.
  others.DealCardAtIndex(static_cast<int>(i));
  return CountingUtilities::CountHand(nullptr, others, starter, false);
}

DiscardChoice::Pair DiscardChoice::Lightest(bool keepFives) const {
  size_t first = 0, second = 1;
  for (size_t i = 2; i < cards.size(); ++i) {
    if (keepFives && cards[i]->rank == 5) continue;
    if (weights[i] < weights[first]) {
      // The former lightest moves down only if it beats the second. Weights 20, 15, 10 give cards
      // 2 and 1; weights 15, 20, 10 give cards 2 and 0.
      if (weights[first] < weights[second]) second = first;
      first = i;
    } else if (weights[i] < weights[second]) {
      second = i;
    }
  }
  return {first, second};
}

// Pairs that are worth more in the own crib than their weights say.
DiscardChoice::Pair DiscardChoice::ForOwnCrib(Pair lightest) const {
  if (Of(5).count == 1 && !(Has(4) && Has(6))) {
    // A five and a ten-card make fifteen. The counts of one ensure that last names the only such
    // card.
    if (Of(10).count == 1) return {Of(5).last, Of(10).last};
    if (Of(10).count == 0 && level == 6) return {lightest.first, Of(5).last};
  }
  // Seven and eight also make fifteen, but with a six or a nine in hand they are worth more as a
  // run.
  if (level == 6 && Of(7).count == 1 && Of(8).count == 1 && !Has(6) && !Has(9)) return {Of(7).last, Of(8).last};
  if (Of(6).count == 1 && Of(9).count == 1 && !(Has(7) && Has(8)) && !(Has(5) && Has(4)))
    return {Of(6).last, Of(9).last};
  return level == 6 ? FromOneRank(lightest) : lightest;
}

DiscardChoice::Pair DiscardChoice::FromOneRank(Pair chosen) const {
  const int first = cards[chosen.first]->Value(), second = cards[chosen.second]->Value();
  // Values are compared, not ranks, so a jack and a queen count as equal here.
  if (first == second) return chosen;
  // If a 2 and an 8 are the lightest and there is a second 2, both twos go. Two ten-cards may
  // differ in rank; then OtherOfRank finds no partner and the choice stands.
  if (Of(first).count == 2) return {chosen.first, OtherOfRank(chosen.first, chosen.second)};
  if (Of(second).count == 2) return {OtherOfRank(chosen.second, chosen.first), chosen.second};
  return chosen;
}

size_t DiscardChoice::OtherOfRank(size_t i, size_t otherwise) const {
  for (size_t j = cards.size(); j-- > 0;)
    if (j != i && cards[j]->rank == cards[i]->rank) return j;
  return otherwise;
}
}
