#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>

#include "engine/theme.hpp"

// Small tools for pictures that are computed: light, soft edges, noise, grain.
namespace engine {
struct Tone {
  float r = 0, g = 0, b = 0;
  Tone operator*(float k) const { return {r * k, g * k, b * k}; }
  Tone operator+(Tone o) const { return {r + o.r, g + o.g, b + o.b}; }
};
inline Tone ToneOf(Color c) { return {float(c.r) / 255, float(c.g) / 255, float(c.b) / 255}; }
inline Tone Hex(uint32_t c) { return ToneOf({uint8_t(c >> 16), uint8_t(c >> 8), uint8_t(c), 255}); }
inline Tone Blend(Tone a, Tone b, float t) { return a * (1 - t) + b * t; }
inline float Soft(float from, float to, float x) {
  const float t = std::clamp((x - from) / (to - from), 0.f, 1.f);
  return t * t * (3 - 2 * t);
}
// Distance to the edge of a box with round corners around the origin, inside below 0; w and h are halves.
inline float RoundBox(float x, float y, float w, float h, float r) {
  const float qx = std::abs(x) - w + r, qy = std::abs(y) - h + r;
  return (qx > 0 && qy > 0 ? std::hypot(qx, qy) : std::max(qx, qy)) - r;
}
inline float Grit(int a, int b) {
  uint32_t n = uint32_t(a) * 374761393u + uint32_t(b) * 668265263u;
  n = (n ^ (n >> 13)) * 1274126177u;
  return float((n ^ (n >> 16)) & 0xffff) / 65535.f;
}
inline float Cloud(float x, float y) {
  const float fx = std::floor(x), fy = std::floor(y);
  const int i = int(fx), j = int(fy);
  float u = x - fx, w = y - fy;
  u = u * u * (3 - 2 * u), w = w * w * (3 - 2 * w);
  return (Grit(i, j) * (1 - u) + Grit(i + 1, j) * u) * (1 - w) +
         (Grit(i, j + 1) * (1 - u) + Grit(i + 1, j + 1) * u) * w;
}
// Straight grain along x: 0 dark to 1 light.
inline float WoodGrain(float x, float y) {
  const float bend = 2.6f * Cloud(x / 420, y / 70) + .7f * Cloud(x / 130, y / 18);
  const float ring = .5f + .5f * std::sin((y / 17 + bend) * 6.283f);
  const float fibre = Cloud(x / 46, y * 1.1f), pore = Cloud(x / 20 + 40, y * .9f + 9);
  return std::clamp(.28f + .36f * ring + .34f * fibre - (pore > .8f ? (pore - .8f) * 1.9f : 0), 0.f, 1.f);
}

// Layers from the bottom up.
struct Layers {
  float r = 0, g = 0, b = 0, a = 0;
  void Over(Tone c, float k) {
    r = c.r * k + r * (1 - k), g = c.g * k + g * (1 - k), b = c.b * k + b * (1 - k);
    a = k + a * (1 - k);
  }
  uint32_t Out() const {
    if (a < .002f) return 0;
    const auto channel = [&](float x) { return uint32_t(255 * std::clamp(x / a, 0.f, 1.f) + .5f); };
    return uint32_t(255 * std::min(a, 1.f) + .5f) << 24 | channel(r) << 16 | channel(g) << 8 | channel(b);
  }
};
}
