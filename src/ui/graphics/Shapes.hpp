#pragma once
#include "ui/graphics/MeshGraphic.hpp"

namespace cribbage {
// A bar that shines along the line through its pivot; its segments only serve effects that bend it.
class GlowBar : public MeshGraphic {
 public:
  int segments = 10;
  FloatColor startColor, endColor;
  FIELDS(MeshGraphic, segments, startColor, endColor)
  void Fill(Mesh& mesh, const LocalRect& rect) const override;
};

struct ChartDatum {
  FloatColor color;
  float percent = 0;
};
std::string Read(const std::string& text, ChartDatum& datum);  // "brass 40"

// Slices clockwise from the bottom.
class PieChart : public MeshGraphic {
 public:
  int resolution = 20;  // pieces of the full turn; a smaller slice isn't drawn
  FIELDS(MeshGraphic, m_data, resolution)
  virtual const std::vector<ChartDatum>& data() const { return m_data; }
  virtual void SetData(std::vector<ChartDatum> data) { m_data = std::move(data); }
  bool IsValidData() const { return !data().empty(); }
  void Fill(Mesh& mesh, const LocalRect& rect) const override;

 private:
  std::vector<ChartDatum> m_data;
};

// A dome on the bottom edge.
class Arc : public MeshGraphic {
 public:
  FloatColor fillColor;
  FIELDS(MeshGraphic, fillColor)
  void Fill(Mesh& mesh, const LocalRect& rect) const override;
};

// Lifts the mesh of its object by half a sine wave across the width.
class CurvedElement : public MeshEffect {
 public:
  float curveMultiplier = 0;
  FIELDS(MeshEffect, curveMultiplier)
  void ModifyVertices(std::vector<MeshVertex>& vertices) override;
};

// A picture tinted from one colour at its top to another at its bottom.
class GradientPicture : public Component {
 public:
  engine::Art art;
  engine::Color startColor = engine::kWhite, endColor = engine::kWhite;
  FIELDS(Component, art, startColor, endColor)
  void Draw(engine::Painter& painter, Vec size) override;
};
}
