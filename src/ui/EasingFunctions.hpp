#pragma once
#include <concepts>

namespace cribbage {
// Progress in, progress out; t is usually 0 to 1.
struct EasingFunctions {
  static float SmoothStart2(float t) { return t * t; }
  static float SmoothStop2(float t) { return 1 - (1 - t) * (1 - t); }
  static float CrossFade(float a, float b, float t) { return a + (b - a) * t; }
  static float Scale(float a, float t) { return a * t; }
  static float Arch(std::invocable<float> auto f, float t) { return f(t) * f(1 - t); }
  static float BounceClampBottom(float t) { return t < 0 ? -t : t; }
  static float BounceClampTop(float x) { return 1 - BounceClampBottom(x); }
  static float BounceClampBottomTop(float x) { return x; }
  static float NormalizedBezier3(float B, float C, float t);
  static float NormalizedBezier7(float B, float C, float D, float E, float F, float G, float t);
  static float BounceEaseOut(float t);
  static float BounceEaseIn(float t) { return 1 - BounceEaseOut(1 - t); }
};
}
