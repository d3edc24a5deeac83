#pragma once
#include <array>
#include <cmath>

#include "base/namespace.hpp"

namespace engine {
struct Vec {
  float x = 0, y = 0;
  Vec operator+(Vec o) const { return {x + o.x, y + o.y}; }
  Vec operator-(Vec o) const { return {x - o.x, y - o.y}; }
  Vec operator*(float f) const { return {x * f, y * f}; }
  bool operator==(const Vec&) const = default;
  float Length() const { return std::hypot(x, y); }
};
struct Box {
  float x = 0, y = 0, w = 0, h = 0;
  bool Has(Vec p) const { return p.x >= x && p.y >= y && p.x < x + w && p.y < y + h; }
  Vec Center() const { return {x + w / 2, y + h / 2}; }
  bool operator==(const Box&) const = default;
};

// Where an object stands in its parent, y downwards: anchors 0 to 1; insets hold where the anchors stretch it.
struct Place {
  Vec low{.5f, .5f}, high{.5f, .5f}, pivot{.5f, .5f}, pos, size{100, 100};
  std::array<float, 4> inset{};  // left, top, right, bottom
  float grow = 0;                // share of what a row or column has left
};

inline Vec Turned(Vec v, float degrees) {
  if (degrees == 0) return v;
  const float a = degrees * 3.14159265f / 180, c = std::cos(a), s = std::sin(a);
  return {v.x * c - v.y * s, v.x * s + v.y * c};
}
}
