#pragma once
#include <cmath>
#include <span>

namespace cribbage {
struct DoubleExtensions {
  template <class Real>
  static Real FixNaN(Real value, Real fallback) {
    return std::isnan(value) ? fallback : value;
  }
};

// Coarser numbers for analytics, so that many players share a value.
struct RoundCalculation {
  static int RoundedCalculation(float value, float step);
  static int RoundedByDiapazone(int start, int end, float value);  // the nearer end; the start when halfway
  static int RoundedByArrayElements(std::span<const int> elements, int value, int fallback);
  // Bounds from 0 upwards whose distance doubles after every `stepAmount` of them.
  static int RoundWithStep(int value, int step, int stepAmount);
};
}
