#include "engine/painter.hpp"
#include "engine/widgets.hpp"

namespace engine {
void Picture::Draw(Painter& painter, Vec size) {
  if (photo) return DrawOwnPhoto(painter, size);
  if (art.name.empty() || fill <= 0) return;
  if (keep) {
    const float high = std::min(size.y, size.x * ArtHeight(art.name)), wide = high / ArtHeight(art.name);
    return painter.Picture({(size.x - wide) / 2, (size.y - high) / 2, wide, high}, art.name, tint);
  }
  if (border > 0) return DrawSlices(painter, size);
  if (fill >= 1) return painter.Picture({0, 0, size.x, size.y}, art.name, tint);
  Box part{0, 0, 1, 1};
  switch (fillFrom) {
    case FillFrom::Left: part.w = fill; break;
    case FillFrom::Right: part.x = 1 - fill, part.w = fill; break;
    case FillFrom::Top: part.h = fill; break;
    case FillFrom::Bottom: part.y = 1 - fill, part.h = fill; break;
    case FillFrom::Around: return DrawAround(painter, size);
  }
  painter.Part({part.x * size.x, part.y * size.y, part.w * size.x, part.h * size.y}, art.name, part, tint);
}

// Clockwise from the top, as a clock's hand uncovers it.
void Picture::DrawAround(Painter& painter, Vec size) const {
  std::vector<float> angles{0};
  for (float corner : {.125f, .375f, .625f, .875f})
    if (corner < fill) angles.push_back(corner);
  angles.push_back(fill);
  std::vector<Vertex> vertices{{{size.x / 2, size.y / 2}, tint, {.5f, .5f}}};
  std::vector<int> triangles;
  for (size_t i = 0; i < angles.size(); ++i) {
    const float a = angles[i] * 6.2831853f, s = std::sin(a), c = std::cos(a);
    const float reach = .5f / std::max(std::abs(s), std::abs(c));  // to the edge of the unit square
    const Vec at{.5f + s * reach, .5f - c * reach};
    vertices.push_back({{at.x * size.x, at.y * size.y}, tint, at});
    if (i > 0) triangles.insert(triangles.end(), {0, int(i), int(i) + 1});
  }
  painter.Mesh(vertices, triangles, art.name);
}

void Picture::DrawSlices(Painter& painter, Vec size) const {
  const float x[] = {0, slices[0], 1 - slices[2], 1}, y[] = {0, slices[1], 1 - slices[3], 1};
  const float toX[] = {0, border, size.x - border, size.x}, toY[] = {0, border, size.y - border, size.y};
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j)
      painter.Part({toX[i], toY[j], toX[i + 1] - toX[i], toY[j + 1] - toY[j]}, art.name,
                   {x[i], y[j], x[i + 1] - x[i], y[j + 1] - y[j]}, tint);
}
}
