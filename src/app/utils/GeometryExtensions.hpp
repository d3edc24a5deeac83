#pragma once
#include "engine/object.hpp"

namespace cribbage::GeometryExtensions {
struct MyExtensions {
  static engine::Box Union(const engine::Box& r, const engine::Box& r2);  // what both cover; empty when nothing is
  static float Area(const engine::Box& r) { return r.w * r.h; }
  // The upright box around the element's corners, along the axes of `target` but not from its place.
  static engine::Box RectInLocalRectangle(const engine::Object& element, const engine::Object& target);
};
}
