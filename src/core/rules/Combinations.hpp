#pragma once
#include <span>
#include <vector>

#include "base/pool.hpp"

// What both ways of counting share: which cards make fifteens and runs.
namespace cribbage {
// Visits the fifteens of cards in ascending order, each as a set of bits. With six cards and more only some are
// looked for: all together, without one of the five lowest, and pairs of those.
template <class Visit>
void ForEachFifteen(std::span<const int> ranks, Visit visit) {
  const size_t lowest = ranks.size() < 5 ? ranks.size() : 5;
  const auto value = [&](size_t i) { return ranks[i] < 10 ? ranks[i] : 10; };
  int all = 0;
  for (size_t i = 0; i < ranks.size(); ++i) all += value(i);
  const unsigned everything = (1u << ranks.size()) - 1;
  if (all == 15) visit(everything);
  for (size_t i = 0; i < lowest; ++i)
    if (all - value(i) == 15) visit(everything & ~(1u << i));
  for (size_t i = 0; i < lowest; ++i)
    for (size_t j = i + 1; j < lowest; ++j) {
      const int two = value(i) + value(j);
      if (two == 15) visit(1u << i | 1u << j);
      if (ranks.size() == 5 && all - two == 15) visit(everything & ~(1u << i | 1u << j));
    }
}
inline int CountFifteens(std::span<const int> ranks) {
  int count = 0;
  ForEachFifteen(ranks, [&](unsigned) { ++count; });
  return count;
}

// Cards in ascending order cut where a rank is missing: for each stretch, how many cards each of its ranks has.
inline SmallList<SmallList<int>> RunsOf(std::span<const int> ranks) {
  SmallList<SmallList<int>> runs;
  for (size_t i = 0; i < ranks.size(); ++i) {
    if (i && ranks[i] == ranks[i - 1]) {
      ++runs.back().back();
      continue;
    }
    if (!i || ranks[i] != ranks[i - 1] + 1) runs.emplace_back();
    runs.back().push_back(1);
  }
  return runs;
}
}
