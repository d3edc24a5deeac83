#pragma once
#include <array>
#include <cstdint>
#include <span>

// What every way of counting shares: which cards make fifteens and runs.
namespace cribbage {
// Visits the fifteens of cards by their values in ascending order, each as a set of bits. With six cards and more only
// some are looked for: all together, without one of the five lowest, and pairs of those.
template <size_t size, class Visit>
void VisitFifteens(std::span<const int, size> values, Visit visit) {
  const size_t lowest = values.size() < 5 ? values.size() : 5;
  const auto only = [](size_t i) { return uint64_t{1} << i; };
  int all = 0;
  for (const int value : values) all += value;
  const uint64_t everything = only(values.size()) - 1;
  if (all == 15) visit(everything);
  for (size_t i = 0; i < lowest; ++i)
    if (all - values[i] == 15) visit(everything & ~only(i));
  for (size_t i = 0; i < lowest; ++i)
    for (size_t j = i + 1; j < lowest; ++j) {
      const int two = values[i] + values[j];
      if (two == 15) visit(only(i) | only(j));
      if (values.size() == 5 && all - two == 15) visit(everything & ~(only(i) | only(j)));
    }
}
template <class Visit>
void ForEachFifteen(std::span<const int> values, Visit visit) {
  if (values.size() == 5) return VisitFifteens(values.first<5>(), visit);  // nearly always: loops without counters
  VisitFifteens(values, visit);
}

// How many cards of each rank are held. Nothing is held of the ranks at both ends, so every run has an end.
class RankCounts {
 public:
  void Add(int rank) { ++held.at(static_cast<size_t>(rank)), ranks |= 1u << rank; }
  int Of(int rank) const { return held[static_cast<size_t>(rank)]; }

  // Visits runs of three ranks and more, each with the number of ways to pick one card of every rank.
  template <class Visit>
  void ForEachRun(Visit visit) const {
    if (!(ranks & ranks >> 1 & ranks >> 2)) return;
    for (int rank = 1; rank <= 13; ++rank) {
      const int first = rank;
      int ways = 1;
      for (; Of(rank); ++rank) ways *= Of(rank);
      if (rank - first >= 3) visit(first, rank - first, ways);
    }
  }

 private:
  std::array<int, 15> held{};
  unsigned ranks = 0;
};
}
