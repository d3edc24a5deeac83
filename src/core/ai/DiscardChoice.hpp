#pragma once
#include <span>

#include "core/rules/Points.hpp"

namespace cribbage {
// Which two cards of a hand the rule-based player lays into the crib.
class DiscardChoice {
 public:
  using Pair = std::pair<size_t, size_t>;
  using Cards = std::span<const Ptr<PlayingCard>>;
  DiscardChoice(Cards cards, const Ptr<PlayingCard>& starter, int level, bool ownCrib);
  Pair Choose() const;

 private:
  // Cards that do the same work in a hand: each rank to nine, and all that count ten.
  struct Bucket {
    int count = 0;
    size_t last = 0;
  };

  int WeightByRank(size_t i) const;
  int WeightByCount(size_t i) const;
  int CountWithout(size_t i) const;
  Pair Lightest(bool keepFives) const;
  Pair ForOwnCrib(Pair lightest) const;
  Pair FromOneRank(Pair chosen) const;
  size_t OtherOfRank(size_t i, size_t otherwise) const;
  const Bucket& Of(int value) const { return buckets[static_cast<size_t>(value)]; }
  bool Has(int value) const { return Of(value).count > 0; }

  const Cards cards;
  const Ptr<PlayingCard>& starter;
  const int level;
  const bool ownCrib;
  std::array<Bucket, 11> buckets;
  CardSum all;
  SmallList<int> weights;  // the lightest cards go
};
}
