/*
 * Blends and rounds colours and turns corners into indexed triangles. Colours stay floating-point
 * until Quad stores them, so blending loses nothing to early rounding.
 */
#include "ui/graphics/Mesh.hpp"

#include <cmath>

namespace cribbage {
FloatColor FloatColor::Lerp(const FloatColor& from, const FloatColor& to, float t) {
  const auto mix = [t](float a, float b) { return a + (b - a) * t; };
  return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}
engine::Color FloatColor::To32() const {
  // Clamping has to come first: Lerp may leave the range, and converting a float that doesn't fit
  // to uint8_t is undefined. A channel of .5 gives 127.5 and so 128.
  const auto byte = [](float x) { return uint8_t(std::nearbyint(std::clamp(x, 0.f, 1.f) * 255)); };
  return {byte(r), byte(g), byte(b), byte(a)};
}
std::string Read(const std::string& text, FloatColor& color) {
  engine::Color named;
  auto wrong = engine::Read(text, named);
  color = {float(named.r) / 255, float(named.g) / 255, float(named.b) / 255, float(named.a) / 255};
  return wrong;
}

std::array<float, 4> LocalRect::Bounds() const {
  const auto low = At(0, 0), high = At(1, 1);
  return {low.x, low.y, high.x, high.y};
}

// Corners go around the outline, split from a to c. A second quad adds 4, 5, 6, 6, 7, 4; no
// vertices are shared, which Quads() counts on.
void Mesh::Quad(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
  const int first = int(vertices.size());
  for (auto* corner : {&a, &b, &c, &d}) vertices.push_back({corner->at, corner->color.To32()});
  for (int i : {0, 1, 2, 2, 3, 0}) triangles.push_back(first + i);
}

void DrawFan(Mesh& mesh, const Fan& fan) {
  const float span = fan.startAngle - fan.endAngle;
  // Whole pieces only, then stretched to fill the span: 1 radian in pieces of .3 makes three
  // quads, each with two rim steps of 1/6. An end angle above the start draws nothing.
  const int count = int(span / fan.segment);
  if (count < 1) return;
  const float step = -span / float(2 * count);
  const auto rim = [&](float angle) -> Mesh::Corner {
    const float height = fan.size.y * std::sin(angle);
    return {{fan.size.x * std::cos(angle), fan.isDome ? 2 * height - fan.size.y : height}, fan.rim};
  };
  float angle = fan.startAngle;
  for (int i = 0; i < count; ++i) {
    mesh.Quad({fan.center, fan.middle}, rim(angle), rim(angle + step), rim(angle + 2 * step));
    angle += step;
    angle += step;
  }
}
}
