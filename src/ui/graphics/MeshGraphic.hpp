#pragma once
#include "ui/Widgets.hpp"
#include "ui/graphics/Mesh.hpp"

namespace cribbage {
// Changes the finished mesh of the graphic on its object.
class MeshEffect : public Component {
 public:
  virtual void ModifyVertices(std::vector<MeshVertex>& vertices) = 0;
};

// A graphic that is drawn from its own coloured vertices.
class MeshGraphic : public Component {
 public:
  FloatColor color;
  FIELDS(Component, color)
  virtual void Fill(Mesh& mesh, const LocalRect& rect) const = 0;
  std::array<float, 4> GetBounds() const { return Rect().Bounds(); }

 protected:
  LocalRect Rect() const;
  void Draw(engine::Painter& painter, Vec size) override;
};
}
