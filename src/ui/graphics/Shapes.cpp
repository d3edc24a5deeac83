/*
 * Fills meshes for bars, charts and domes, bends finished ones, and paints a tinted picture. The
 * mesh shapes work around the pivot; GradientPicture goes straight to the painter, with its origin
 * at the top left, and so takes no part in mesh effects.
 */
#include "ui/graphics/Shapes.hpp"

#include "engine/painter.hpp"

namespace cribbage {
REGISTER(GlowBar)
REGISTER(PieChart)
REGISTER(Arc)
REGISTER(CurvedElement)
REGISTER(GradientPicture)
static constexpr float kPi = 3.1415927f;

void GlowBar::Fill(Mesh& mesh, const LocalRect& rect) const {
  const auto [xMin, yMin, xMax, yMax] = rect.Bounds();
  if (segments < 1) return;
  const float width = (xMax - xMin) / float(segments);
  // Both halves meet at y 0, the pivot's height, with startColor there and endColor at the outer
  // edges.
  const auto half = [&](float low, const FloatColor& lowColor, float high, const FloatColor& highColor) {
    float x = xMin;
    for (int i = 0; i < segments; ++i, x += width)
      mesh.Quad({{x, low}, lowColor}, {{x, high}, highColor}, {{x + width, high}, highColor},
                {{x + width, low}, lowColor});
  };
  half(0, startColor, yMax, endColor);
  half(yMin, endColor, 0, startColor);
}

// Splits at the first space. The percentage is read only if the colour was understood, so the
// first error is the one returned.
std::string Read(const std::string& text, ChartDatum& datum) {
  const auto gap = text.find(' ');
  if (gap == text.npos) return "'" + text + "' needs a colour and its percentage";
  auto wrong = Read(text.substr(0, gap), datum.color);
  return wrong.empty() ? engine::Read(text.substr(gap + 1), datum.percent) : wrong;
}

void PieChart::Fill(Mesh& mesh, const LocalRect& rect) const {
  constexpr float kTurn = 6.2831855f, kBottom = 4.712389f;
  if (resolution < 1) return;
  float start = kBottom;
  for (auto& [color, percent] : data()) {
    if (percent <= 0) continue;
    // Angles fall, which is clockwise with y upwards: 25 percent from the bottom ends at 3.14, the
    // left. Percentages aren't scaled to a total of 100, so a smaller sum leaves the turn open.
    const float end = start + percent / -100 * kTurn;
    DrawFan(mesh, {.center = {},
                   .size = {rect.width / 2, rect.height / 2},
                   .startAngle = start,
                   .endAngle = end,
                   .segment = kTurn / float(resolution),
                   .middle = color,
                   .rim = color});
    // This moves on even if the slice was too small to draw, which leaves a gap of its size. At
    // resolution 20 a piece is 5 percent: 4 percent draws nothing, 12 percent two pieces.
    start = end;
  }
}

void Arc::Fill(Mesh& mesh, const LocalRect& rect) const {
  const auto [xMin, yMin, xMax, yMax] = rect.Bounds();
  DrawFan(mesh, {.center = {xMin + (xMax - xMin) * .5f, yMin},
                 .size = {rect.width / 2, rect.height / 2},
                 .startAngle = kPi,
                 .endAngle = 0,
                 .segment = .15707964f,
                 .middle = color,
                 .rim = fillColor,
                 .isDome = true});
}

void CurvedElement::ModifyVertices(std::vector<MeshVertex>& vertices) {
  if (!ActiveAndEnabled() || curveMultiplier == 0) return;
  const float width = Owner().Size().x, left = -Owner().place.pivot.x * width;
  // The sine is 0 at both edges and 1 in the middle, so a multiplier of 8 lifts the middle by 8
  // and a negative one lowers it. Only vertices move; a shape without any between its edges stays
  // straight.
  for (auto& vertex : vertices) vertex.at.y += curveMultiplier * std::sin(kPi * (vertex.at.x - left) / width);
}

void GradientPicture::Draw(engine::Painter& painter, Vec size) {
  const engine::Vertex corners[] = {{{0, 0}, startColor, {0, 0}},
                                    {{size.x, 0}, startColor, {1, 0}},
                                    {{size.x, size.y}, endColor, {1, 1}},
                                    {{0, size.y}, endColor, {0, 1}}};
  const int triangles[] = {0, 1, 2, 2, 3, 0};
  painter.Mesh(corners, triangles, art.name);
}
}
