#include "app/utils/GeometryExtensions.hpp"

#include <algorithm>

namespace cribbage::GeometryExtensions {
engine::Box MyExtensions::Union(const engine::Box& r, const engine::Box& r2) {
  const float left = std::max(r.x, r2.x), top = std::max(r.y, r2.y);
  const engine::Box both{left, top, std::min(r.x + r.w, r2.x + r2.w) - left, std::min(r.y + r.h, r2.y + r2.h) - top};
  return both.w < 0 || both.h < 0 ? engine::Box() : both;
}

engine::Box MyExtensions::RectInLocalRectangle(const engine::Object& element, const engine::Object& target) {
  const auto toScreen = element.ToScreen(), toTarget = target.ToScreen().Inverse();
  const engine::Vec size = element.Size();
  engine::Vec low = toTarget.Direction(toScreen({0, 0})), high = low;
  for (engine::Vec corner : {engine::Vec{size.x, 0}, size, engine::Vec{0, size.y}}) {
    const auto point = toTarget.Direction(toScreen(corner));
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}
}
