#pragma once
#include "ui/graphics/MeshGraphic.hpp"

namespace cribbage {
ENUMERATION(GradientType, Linear, Bar, Radial, Diagonal)
ENUMERATION(GradientDirection, Up, Down, Left, Right)

// Paints its rectangle from `color` to `endColor`.
class GradientFill : public MeshGraphic {
 public:
  FloatColor endColor;
  GradientType gradientType = GradientType::Linear;
  GradientDirection direction = GradientDirection::Down;
  float midPointX = .5f, midPointY = .5f;  // where linear (x only) and diagonal gradients are half way
  bool flipHorizontal = false;             // of the diagonal gradient
  FIELDS(MeshGraphic, endColor, gradientType, direction, midPointX, midPointY, flipHorizontal)
  void Fill(Mesh& mesh, const LocalRect& rect) const override;

 private:
  FloatColor Between(float t) const { return FloatColor::Lerp(color, endColor, t); }
  void DrawLinearGradient(Mesh& mesh, const LocalRect& rect) const;
  void DrawBarGradient(Mesh& mesh, const LocalRect& rect) const;
  void DrawDiagonalGradient(Mesh& mesh, const LocalRect& rect) const;
  void DrawRadialGradient(Mesh& mesh, const LocalRect& rect) const;
};
}
