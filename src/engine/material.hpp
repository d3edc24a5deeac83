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
inline uint32_t Packed(Tone c, float a = 1) {
  const auto byte = [](float x) { return int(255 * std::clamp(x, 0.f, 1.f) + .5f); };
  return uint32_t(byte(a) << 24 | byte(c.r) << 16 | byte(c.g) << 8 | byte(c.b));
}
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
  return float((n ^ (n >> 16)) & 0xffff) * (1 / 65535.f);
}

// Layers from the bottom up.
struct Layers {
  float r = 0, g = 0, b = 0, a = 0;
  void Over(Tone c, float k) {
    r = c.r * k + r * (1 - k), g = c.g * k + g * (1 - k), b = c.b * k + b * (1 - k);
    a = k + a * (1 - k);
  }
  uint32_t Out() const { return a < .002f ? 0 : Packed({r / a, g / a, b / a}, a); }
};
}
