#include "table/look/CardLights.hpp"

#include "engine/material.hpp"

namespace cribbage {
using namespace engine;

Drawn DrawHalo(Vec size, float scale, unsigned glow, unsigned edge) {
  const float w = size.x * scale, h = size.y * scale, u = w / 236, reach = 46 * u + 6;
  const auto light = [&](float d) {
    Layers out;
    out.Over(Hex(glow), .62f * std::pow(Soft(reach, -2, d), 1.7f));
    out.Over(Hex(edge), .80f * Soft(9 * u, 1.5f * u, d));
    return out.Out();
  };
  const uint32_t below = light(-2);  // the card
  const auto shade = [&](int x, int y) {
    const float d = RoundBox(float(x) + .5f - reach - w / 2, float(y) + .5f - reach - h / 2, w / 2, h / 2, w * .07f);
    return d <= -2 ? below : light(d);
  };
  return {Shaded(int(w + 2 * reach) + 1, int(h + 2 * reach) + 1, shade), {reach, reach}};
}

void DrawGlint(Painter& painter, Vec size, float phase) {
  constexpr int rows = 16, columns = 8;
  const float half = size.x * .34f, slant = size.x * .45f, round = size.x * .07f;
  const float start = -half + phase * (size.x + 2 * half + slant);
  std::vector<Vertex> points;
  std::vector<int> triangles;
  for (int row = 0; row <= rows; ++row) {
    const float y = size.y * float(row) / rows, middle = start - slant * float(row) / rows;
    const float corner = std::max(0.f, round - std::min(y, size.y - y));
    const float edge = round - std::sqrt(std::max(0.f, round * round - corner * corner));
    for (int column = 0; column <= columns; ++column) {
      const float x = std::clamp(middle + half * (float(column) * 2 / columns - 1), edge, size.x - edge);
      const float light = std::max(0.f, 1 - std::abs(x - middle) / half);
      points.push_back({.at = {x, y}, .color = {255, 250, 226, uint8_t(190 * light * light)}, .art = {}});
      if (row == rows || column == columns) continue;
      const int at = int(points.size()) - 1, below = at + columns + 1;
      triangles.insert(triangles.end(), {at, at + 1, below + 1, at, below + 1, below});
    }
  }
  painter.Mesh(points, triangles);
}
}
