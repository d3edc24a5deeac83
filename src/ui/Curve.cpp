#include "ui/Curve.hpp"

#include <algorithm>

#include "engine/fields.hpp"

namespace cribbage {
std::string Read(const std::string& text, Vec3& v) {
  const auto parts = engine::SplitList(text);
  if (parts.size() != 3) return "'" + text + "' needs 3 numbers";
  for (size_t i = 0; i < 3; ++i)
    if (auto wrong = engine::Read(parts[i], *std::array{&v.x, &v.y, &v.z}[i]); !wrong.empty()) return wrong;
  return {};
}

float Curve::operator()(float progress) const {
  if (points.empty()) return progress;
  const float first = points.front().x, last = points.back().x;
  if (loops && last > first)
    progress = first + std::fmod(std::fmod(progress - first, last - first) + last - first, last - first);
  const auto next = std::upper_bound(points.begin(), points.end(), progress, [](float x, auto& p) { return x < p.x; });
  if (next == points.begin()) return points.front().y;
  if (next == points.end()) return points.back().y;
  const auto& before = *std::prev(next);
  const float t = (progress - before.x) / (next->x - before.x);
  return before.y + (next->y - before.y) * t * t * (3 - 2 * t);
}

std::string Read(const std::string& text, Curve& curve) {
  curve = {};
  for (auto& part : engine::SplitList(text)) {
    if (part == "loop") {
      curve.loops = true;
      continue;
    }
    const auto gap = part.find(' ');
    engine::Vec point;
    if (gap == part.npos) return "'" + part + "': a point needs its progress and its value";
    if (auto wrong = engine::Read(part.substr(0, gap), point.x); !wrong.empty()) return wrong;
    if (auto wrong = engine::Read(part.substr(gap + 1), point.y); !wrong.empty()) return wrong;
    if (!curve.points.empty() && point.x <= curve.points.back().x) return "the points of a curve go to the right";
    curve.points.push_back(point);
  }
  return {};
}
}
