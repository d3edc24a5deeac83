/*
 * Computes what cards are worth as a bare number. PointsOfRanks does the real counting of pairs,
 * runs and fifteens; the PointTables constructor runs it once for the rank combinations of four
 * and five cards, so that hands of four need only a lookup. PointsOf takes that short way for four
 * cards and counts directly for more.
 */
#include "core/rules/Points.hpp"

#include "core/rules/Combinations.hpp"

namespace cribbage {
// Pairs, runs and fifteens of ranks in ascending order.
static int PointsOfRanks(std::span<const int> ranks) {
  int points = 0;
  SmallList<int> values;
  RankCounts held;
  for (const int rank : ranks) {
    points += 2 * held.Of(rank);  // a pair with each card of the rank before it
    held.Add(rank);
    values.push_back(std::min(rank, 10));
  }
  // Ranks 3, 3, 4, 5 have one run of length 3 in two ways, so 6 points, beside 2 for the pair and
  // 2 for the fifteen.
  held.ForEachRun([&](int, int length, int ways) { points += length * ways; });
  ForEachFifteen(values, [&](uint64_t) { points += 2; });
  return points;
}

const PointTables pointTables;

PointTables::PointTables() {
  const auto sum = [](auto... ranks) { return (CardSum(ranks * 4 - 4) + ...); };
  // Each loop starts at the rank before it, so a combination comes up once and already sorted.
  // Five equal ranks are left out and keep their 0.
  for (int a = 1; a <= 13; ++a)
    for (int b = a; b <= 13; ++b)
      for (int c = b; c <= 13; ++c)
        for (int d = c; d <= 13; ++d) {
          four[sum(a, b, c, d).FourKey()] = static_cast<uint8_t>(PointsOfRanks(std::array{a, b, c, d}));
          for (int e = d; e <= 13; ++e)
            if (a != e)
              five[sum(a, b, c, d, e).FiveKey()] = static_cast<uint8_t>(PointsOfRanks(std::array{a, b, c, d, e}));
        }
}

static bool IsFlush(const CardCollection& cards) {
  for (int i = 1; i < 4; ++i)
    if (cards.Item(i)->suit != cards.Item(0)->suit) return false;
  return true;
}

int PointsOf(const CardCollection& cards, const PlayingCard* starter, bool isCrib) {
  const size_t count = static_cast<size_t>(cards.Count());
  std::array<int, 53> ranks;
  CardSum sum;
  int points = 0;
  for (size_t i = 0; i < count; ++i) {
    const PlayingCard& card = *cards.Item(static_cast<int>(i));
    if (!card.IsInDeck()) throw std::invalid_argument("only cards of a deck have points");
    sum = sum + cardSums[static_cast<size_t>(card.DeckIndex())];
    ranks.at(i) = card.rank;
    if (starter && card.rank == 11 && card.suit == starter->suit) ++points;
  }
  // The jack's point gathered above is dropped here on purpose, since PointsWithStarter adds it
  // itself.
  if (count == 4) return starter ? PointsWithStarter(sum, starter->DeckIndex(), isCrib) : PointsOfFour(sum, isCrib);
  if (starter) ranks.at(count) = starter->rank;
  const auto all = std::span(ranks).first(count + (starter != nullptr));
  std::sort(all.begin(), all.end());
  // Four hearts with a spade as starter give 4 in a hand but 0 in a crib.
  if (IsFlush(cards)) points += starter && starter->suit == cards.Item(0)->suit ? 5 : isCrib ? 0 : 4;
  return points + PointsOfRanks(all);
}
}
