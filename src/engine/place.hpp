#pragma once
#include <algorithm>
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
  Box Grown(float by) const { return {x - by, y - by, w + 2 * by, h + 2 * by}; }
  bool operator==(const Box&) const = default;
};

// Where an object stands in its parent, y downwards: anchors 0 to 1; insets hold where the anchors stretch it.
struct Place {
  Vec low{.5f, .5f}, high{.5f, .5f}, pivot{.5f, .5f}, pos, size{100, 100};
  std::array<float, 4> inset{};  // left, top, right, bottom
  float grow = 0;                // share of what a row or column has left
  bool apart = false;            // groups leave it alone
};

inline Vec Turned(Vec v, float degrees) {
  if (degrees == 0) return v;
  const float a = degrees * 3.14159265f / 180, c = std::cos(a), s = std::sin(a);
  return {v.x * c - v.y * s, v.x * s + v.y * c};
}

// Moves, turns, scales and narrows: point = right * x + down * y + origin.
struct Transform {
  Vec right{1, 0}, down{0, 1}, origin;

  Vec operator()(Vec p) const { return right * p.x + down * p.y + origin; }
  Vec Direction(Vec v) const { return right * v.x + down * v.y; }
  Transform operator*(const Transform& inner) const {  // inner first
    return {Direction(inner.right), Direction(inner.down), (*this)(inner.origin)};
  }
  float Area() const { return right.x * down.y - right.y * down.x; }
  bool EdgeOn() const { return std::abs(Area()) < 1e-6f; }
  Transform Inverse() const {  // of something edge-on: all points meet in one
    const float k = EdgeOn() ? 0 : 1 / Area();
    Transform back{{down.y * k, -right.y * k}, {-down.x * k, right.x * k}, {}};
    back.origin = back.Direction(origin) * -1;
    return back;
  }
  float Scale() const { return std::max(right.Length(), down.Length()); }
  bool Upright() const { return right.y == 0 && down.x == 0 && right.x > 0 && down.y > 0; }
  bool operator==(const Transform&) const = default;
};
}
