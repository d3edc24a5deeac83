#pragma once
#include <string>
#include <vector>

#include "engine/place.hpp"

namespace cribbage {
struct Vec3 {
  float x = 0, y = 0, z = 0;
  Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
  Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
  bool operator==(const Vec3&) const = default;
};
std::string Read(const std::string& text, Vec3& v);

// A value for each progress, drawn smoothly through its points: "0 1, .5 .8, 1 1". Outside it keeps its ends; after
// "loop, " it begins anew.
class Curve {
 public:
  std::vector<engine::Vec> points;
  bool loops = false;
  float operator()(float progress) const;
};
std::string Read(const std::string& text, Curve& curve);
}
