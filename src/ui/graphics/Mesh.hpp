#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "engine/place.hpp"
#include "engine/theme.hpp"

namespace cribbage {
// Four channels, nominally 0 to 1. Blended before it is rounded to what a vertex carries.
struct FloatColor {
  float r = 1, g = 1, b = 1, a = 1;
  static FloatColor Lerp(const FloatColor& from, const FloatColor& to, float t);
  engine::Color To32() const;  // halves to even
  bool operator==(const FloatColor&) const = default;
};
std::string Read(const std::string& text, FloatColor& color);

// The rectangle of a graphic as its mesh sees it: the origin at the pivot, y upwards.
struct LocalRect {
  float width = 0, height = 0, pivotX = .5f, pivotY = .5f;
  engine::Vec At(float u, float v) const { return {(u - pivotX) * width, (v - pivotY) * height}; }
  std::array<float, 4> Bounds() const;  // xMin, yMin, xMax, yMax
};

struct MeshVertex {
  engine::Vec at;
  engine::Color color;
  bool operator==(const MeshVertex&) const = default;
};

struct Mesh {
  std::vector<MeshVertex> vertices;
  std::vector<int> triangles;
  struct Corner {
    engine::Vec at;
    FloatColor color;
  };
  void Quad(const Corner& a, const Corner& b, const Corner& c, const Corner& d);
  void Clear() { vertices.clear(), triangles.clear(); }
  size_t Quads() const { return vertices.size() / 4; }
};

// A fan around `center` whose rim runs from one angle to the other in radians, cut into pieces of `segment`.
struct Fan {
  engine::Vec center, size;
  float startAngle, endAngle, segment;
  FloatColor middle, rim;
  bool isDome = false;  // the upper half turn is stretched to the full height
};
void DrawFan(Mesh& mesh, const Fan& fan);
}
