#pragma once
#include <cstdint>
#include <stdexcept>
#include <utility>

#include "base/namespace.hpp"

namespace base {
// A small fast generator (xoshiro256**); the same seed gives the same numbers everywhere.
class Random {
 public:
  constexpr explicit Random(uint64_t seed = 1) { Seed(seed); }
  constexpr void Seed(uint64_t seed) {
    for (auto& word : s) {
      uint64_t z = (seed += 0x9e3779b97f4a7c15);
      z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
      z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
      word = z ^ (z >> 31);
    }
  }

  uint64_t Next() {
    const uint64_t result = Rotated(s[1] * 5, 7) * 9, t = s[1] << 17;
    s[2] ^= s[0], s[3] ^= s[1], s[1] ^= s[2], s[0] ^= s[3], s[2] ^= t, s[3] = Rotated(s[3], 45);
    return result;
  }
  // A whole number from [low, high); low when the range is empty.
  int Range(int low, int high) {
    if (high <= low) return low;
    const auto span = static_cast<uint64_t>(int64_t{high} - low);
    return static_cast<int>(low + static_cast<int64_t>(((Next() >> 32) * span) >> 32));
  }
  // A real number from [low, high], both included.
  float Range(float low, float high) { return low + (high - low) * static_cast<float>(Next() >> 40) / 16777215.f; }
  double Range(double low, double high) {
    return low + (high - low) * static_cast<double>(Next() >> 11) / 9007199254740991.0;
  }
  template <class List>
  void Shuffle(List& list) {
    for (int i = static_cast<int>(list.size()); i > 1; --i) std::swap(list[size_t(i - 1)], list[size_t(Range(0, i))]);
  }

 private:
  static uint64_t Rotated(uint64_t x, int by) { return (x << by) | (x >> (64 - by)); }
  uint64_t s[4] = {};
};

// The generator that the game shares; each thread has its own.
inline constinit thread_local Random sharedRandom;
inline Random& Rng() { return sharedRandom; }
}
