#include "ui/EasingFunctions.hpp"

#include <array>

namespace cribbage {
// Inner control values of a Bezier curve from 0 to 1, each with its binomial weight.
template <size_t count>
static float Bezier(const std::array<float, count>& inner, const std::array<float, count>& weights, float t) {
  const auto power = [](float x, size_t n) {
    float result = 1;
    while (n-- > 0) result *= x;
    return result;
  };
  float sum = power(t, count + 1);
  for (size_t i = 0; i < count; ++i) sum += weights[i] * inner[i] * power(1 - t, count - i) * power(t, i + 1);
  return sum;
}
float EasingFunctions::NormalizedBezier3(float B, float C, float t) { return Bezier<2>({B, C}, {3, 3}, t); }
float EasingFunctions::NormalizedBezier7(float B, float C, float D, float E, float F, float G, float t) {
  return Bezier<6>({B, C, D, E, F, G}, {7, 21, 35, 35, 21, 7}, t);
}

float EasingFunctions::BounceEaseOut(float t) {
  struct Hop {
    float until, middle, height;
  };
  constexpr float kParts = 2.75f, kSteepness = 7.5625f;
  for (const auto& hop : {Hop{1, 0, 0}, Hop{2, 1.5f, .75f}, Hop{2.5f, 2.25f, .9375f}})
    if (t < hop.until / kParts) return kSteepness * (t - hop.middle / kParts) * (t - hop.middle / kParts) + hop.height;
  return kSteepness * (t - 2.625f / kParts) * (t - 2.625f / kParts) + .984375f;
}
}
