#pragma once
#include <array>
#include <cstdint>

#include "core/rules/CardCollection.hpp"

// What cards are worth, without a word on why: for computer players, hints, re-deals and the distribution of all
// hands. The explaining count of CountingUtilities gives the same totals.
namespace cribbage {
// Cards as one number that can be added up. Weights are chosen so that no two hands of ranks have the same sum.
class CardSum {
 public:
  constexpr CardSum() = default;
  constexpr explicit CardSum(int deckIndex)
      : bits(fiveWeights[Rank(deckIndex)] | uint64_t{fourWeights[Rank(deckIndex)]} << 20 |
             uint64_t{1} << (38 + 3 * Suit(deckIndex)) | uint64_t{Rank(deckIndex) == 10} << (50 + Suit(deckIndex))) {}
  constexpr CardSum operator+(CardSum other) const { return CardSum(bits + other.bits, 0); }
  constexpr CardSum operator-(CardSum other) const { return CardSum(bits - other.bits, 0); }

  constexpr uint32_t FiveKey() const { return bits & 0xfffff; }
  constexpr uint32_t FourKey() const { return bits >> 20 & 0x3ffff; }
  constexpr uint32_t FourOfASuit() const { return bits >> 38 & 0x924; }  // suit counters that reached four
  constexpr bool HasJack(int suit) const { return bits >> (50 + suit) & 1; }

 private:
  constexpr CardSum(uint64_t bits, int) : bits(bits) {}
  static constexpr uint32_t Rank(int deckIndex) { return static_cast<uint32_t>(deckIndex) / 4; }
  static constexpr uint32_t Suit(int deckIndex) { return static_cast<uint32_t>(deckIndex) % 4; }
  static constexpr uint32_t fiveWeights[13] = {0, 1, 5, 22, 94, 312, 992, 2422, 5624, 12522, 19998, 43258, 79415};
  static constexpr uint32_t fourWeights[13] = {0, 1, 5, 21, 55, 153, 368, 856, 1424, 2603, 4967, 8194, 13663};
  uint64_t bits = 0;
};

inline constexpr auto cardSums = [] {
  std::array<CardSum, 52> sums;
  for (int card = 0; card < 52; ++card) sums[static_cast<size_t>(card)] = CardSum(card);
  return sums;
}();

inline CardSum SumOf(const PlayingCard& card) { return cardSums.at(static_cast<size_t>(card.DeckIndex())); }

struct PointTables {
  PointTables();
  std::array<uint8_t, 397076> five{};  // pairs, runs and fifteens of five ranks, by their sum; five kings included
  std::array<uint8_t, 62848> four{};
};
extern const PointTables pointTables;

// Four cards of a hand or crib with the starter; cards are deck indexes.
inline int PointsWithStarter(CardSum four, int starter, bool isCrib) {
  const int suit = starter & 3;
  int points = pointTables.five[(four + cardSums[static_cast<size_t>(starter)]).FiveKey()] + four.HasJack(suit);
  if (const uint32_t flush = four.FourOfASuit(); flush) [[unlikely]]
    points += flush >> (3 * suit + 2) & 1 ? 5 : isCrib ? 0 : 4;
  return points;
}
// Four cards alone.
inline int PointsOfFour(CardSum four, bool isCrib = false) {
  return pointTables.four[four.FourKey()] + (four.FourOfASuit() && !isCrib ? 4 : 0);
}
// Five cards without a starter; the first four make the flush.
inline int PointsOfFive(CardSum five, CardSum firstFour) {
  return pointTables.five[five.FiveKey()] + (firstFour.FourOfASuit() ? 4 : 0);
}
// Any number of cards from four on, as the table counts them; the first four make the flush.
int PointsOf(const CardCollection& cards, const PlayingCard* starter, bool isCrib);
}
