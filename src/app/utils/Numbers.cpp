#include "app/utils/Numbers.hpp"

#include <algorithm>
#include <cstdint>
#include <stdexcept>

namespace cribbage {
// std::nearbyint rounds halves to even.
int RoundCalculation::RoundedCalculation(float value, float step) {
  return static_cast<int>(std::nearbyint(value / step) * step);
}
int RoundCalculation::RoundedByDiapazone(int start, int end, float value) {
  const auto share = (value - static_cast<float>(start)) / static_cast<float>(end - start);
  return std::nearbyint(share) == 1 ? end : start;
}
int RoundCalculation::RoundedByArrayElements(std::span<const int> elements, int value, int fallback) {
  const auto found = std::find_if(elements.begin(), elements.end(), [&](int element) { return element >= value; });
  return found == elements.end() ? fallback : *found;
}
int RoundCalculation::RoundWithStep(int value, int step, int stepAmount) {
  if (step <= 0) throw std::invalid_argument("rounding needs a step above 0");
  int64_t bound = 0, width = step;
  for (int count = 0; bound < value; bound += width) {
    if (count == stepAmount)
      width *= 2, count = 0;
    else
      ++count;
  }
  return RoundedByDiapazone(static_cast<int>(bound - width), static_cast<int>(bound), static_cast<float>(value));
}
}
