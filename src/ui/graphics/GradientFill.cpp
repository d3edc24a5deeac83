/*
 * Builds coloured quads for four kinds of gradient, chosen by gradientType in Fill. Colours are
 * set at the corners only, and Between blends them from `color` at 0 to `endColor` at 1.
 * Coordinates have their origin at the pivot and y upwards, which the bar and radial kinds rely on
 * directly.
 */
#include "ui/graphics/GradientFill.hpp"

namespace cribbage {
REGISTER(GradientFill)

void GradientFill::Fill(Mesh& mesh, const LocalRect& rect) const {
  switch (gradientType) {
    case GradientType::Linear: return DrawLinearGradient(mesh, rect);
    case GradientType::Bar: return DrawBarGradient(mesh, rect);
    case GradientType::Radial: return DrawRadialGradient(mesh, rect);
    case GradientType::Diagonal: return DrawDiagonalGradient(mesh, rect);
  }
}

static bool IsVertical(GradientDirection d) { return d == GradientDirection::Up || d == GradientDirection::Down; }
static bool IsReversed(GradientDirection d) { return d == GradientDirection::Down || d == GradientDirection::Right; }

void GradientFill::DrawLinearGradient(Mesh& mesh, const LocalRect& rect) const {
  const bool vertical = IsVertical(direction), reversed = IsReversed(direction);
  // The half-way stop is measured from the edge that has endColor, in either direction. With
  // midPointX .3, Right puts it at .7, since endColor is then at 1; Left puts it at .3, since
  // endColor is at 0.
  const float stops[] = {0, reversed ? 1 - midPointX : midPointX, 1};
  const FloatColor colors[] = {Between(reversed ? 0 : 1), Between(.5f), Between(reversed ? 1 : 0)};
  for (int band = 0; band < 2; ++band) {
    const auto corner = [&](bool far, bool across) -> Mesh::Corner {
      const float along = stops[band + far];
      return {vertical ? rect.At(across, along) : rect.At(along, across), colors[band + far]};
    };
    // The two axes swap what `far` and `across` mean, so the order of the corners is swapped as
    // well: both walk from bottom left over top left and top right to bottom right.
    if (vertical)
      mesh.Quad(corner(false, false), corner(true, false), corner(true, true), corner(false, true));
    else
      mesh.Quad(corner(false, false), corner(false, true), corner(true, true), corner(true, false));
  }
}

void GradientFill::DrawBarGradient(Mesh& mesh, const LocalRect& rect) const {
  const auto [xMin, yMin, xMax, yMax] = rect.Bounds();
  // The line runs through the pivot, at coordinate 0. Up and Left give it `color` and the outer
  // edges endColor; Down and Right exchange the two.
  const FloatColor line = Between(IsReversed(direction) ? 1 : 0), edge = Between(IsReversed(direction) ? 0 : 1);
  if (IsVertical(direction)) {
    mesh.Quad({{xMin, 0}, line}, {{xMin, yMax}, edge}, {{xMax, yMax}, edge}, {{xMax, 0}, line});
    mesh.Quad({{xMin, yMin}, edge}, {{xMin, 0}, line}, {{xMax, 0}, line}, {{xMax, yMin}, edge});
  } else {
    mesh.Quad({{xMin, yMin}, edge}, {{xMin, yMax}, edge}, {{0, yMax}, line}, {{0, yMin}, line});
    mesh.Quad({{0, yMin}, line}, {{0, yMax}, line}, {{xMax, yMax}, edge}, {{xMax, yMin}, edge});
  }
}

void GradientFill::DrawDiagonalGradient(Mesh& mesh, const LocalRect& rect) const {
  const bool reversed = IsReversed(direction);
  const float us[] = {0, reversed ? 1 - midPointX : midPointX, 1}, vs[] = {0, reversed ? 1 - midPointY : midPointY, 1};
  const bool startsOnTop = direction == GradientDirection::Down || direction == GradientDirection::Left;
  const auto corner = [&](int column, int row) -> Mesh::Corner {
    // Counts steps from the starting corner, 0 to 4, so the middle is 2 and gets the half blend.
    // For Down without a flip, top left is 0, bottom right 4, and the other two corners are 2.
    const int away = (flipHorizontal ? 2 - column : column) + (startsOnTop ? 2 - row : row);
    return {rect.At(us[column], vs[row]), Between(float(away) / 4)};
  };
  for (int row = 0; row < 2; ++row)
    for (int column = 0; column < 2; ++column)
      mesh.Quad(corner(column, row), corner(column, row + 1), corner(column + 1, row + 1), corner(column + 1, row));
}

void GradientFill::DrawRadialGradient(Mesh& mesh, const LocalRect& rect) const {
  constexpr float kTurn = 6.2831855f, kSegment = .31415927f;
  const float x = rect.width / 2, y = rect.height / 2;
  // The flat quad comes first and the fan is laid over it, so endColor fills the corners that the
  // ellipse doesn't reach.
  mesh.Quad({{-x, y}, endColor}, {{x, y}, endColor}, {{x, -y}, endColor}, {{-x, -y}, endColor});
  DrawFan(mesh, {.center = {},
                 .size = {x, y},
                 .startAngle = kTurn,
                 .endAngle = 0,
                 .segment = kSegment,
                 .middle = color,
                 .rim = endColor});
}
}
