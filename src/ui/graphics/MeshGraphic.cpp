/*
 * Lets Fill build a mesh, passes it through the enabled effects in component order, and paints the
 * result.
 */
#include "ui/graphics/MeshGraphic.hpp"

#include "engine/painter.hpp"

namespace cribbage {
LocalRect MeshGraphic::Rect() const {
  const Vec size = Owner().Size(), pivot = Owner().place.pivot;
  // The place's pivot counts from the top, the mesh's from the bottom.
  return {size.x, size.y, pivot.x, 1 - pivot.y};
}

void MeshGraphic::Draw(engine::Painter& painter, Vec) {
  const auto rect = Rect();
  Mesh mesh;
  Fill(mesh, rect);
  for (auto& component : Owner().Components())
    if (auto* effect = dynamic_cast<MeshEffect*>(component.get()); effect && effect->ActiveAndEnabled())
      effect->ModifyVertices(mesh.vertices);
  std::vector<engine::Vertex> drawn;
  for (auto& [at, color] : mesh.vertices) {
    // With a centred pivot and height 40, y 20 becomes 0, the top.
    const Vec fromTop{at.x + rect.pivotX * rect.width, (1 - rect.pivotY) * rect.height - at.y};
    drawn.push_back({.at = fromTop, .color = color, .art = {}});
  }
  painter.Mesh(drawn, mesh.triangles);
}
}
