#pragma once
#include <span>

#include "engine/bitmap.hpp"

namespace engine {
struct Vertex {
  Vec at;
  Color color = kWhite;
  Vec art;  // 0 to 1 within the picture, if there is one
};

// What components draw with. Boxes and points are in units of the object that draws.
class Painter {
 public:
  virtual ~Painter() = default;
  virtual void At(const Transform& toPixels, float alpha) = 0;  // for all that follows
  virtual void Shape(Box box, const Surface& surface) = 0;
  virtual void Picture(Box box, const std::string& art, Color tint = kWhite) = 0;
  virtual void Part(Box box, const std::string& art, Box part, Color tint = kWhite) = 0;  // part: 0 to 1 of the picture
  virtual bool Text(Box box, const std::string& rich, const TextStyle& style, Color color,
                    Align align) = 0;  // false: it doesn't fit
  // Triangles of coloured points, perhaps with a picture; artWidth: how wide it shows, when not over the whole mesh.
  virtual void Mesh(std::span<const Vertex> vertices, std::span<const int> triangles, const std::string& art = {},
                    float artWidth = 0) = 0;
  // Computed once for each scale and then copied; the key names it. A worker may do it, so `draw` owns all it needs.
  virtual void Computed(const std::string& key, const std::function<Drawn(float scale)>& draw) = 0;
  virtual void PushClip(Box box, float softness = 0) = 0;  // softness: so far from the left edge what follows fades
  virtual void PopClip() = 0;
  virtual void BeginGroup(float alpha) = 0;  // drawn as a whole, then faded
  virtual void EndGroup() = 0;
  // Bends all that was drawn so far into waves, `reach` units to each side; `phase` (0 to 1) moves them up.
  virtual void Distort(float reach, float phase) = 0;
};

// What Computed will soon be asked for, so that nobody has to wait for it; scale: pixels a unit.
void ComputeAhead(const std::string& key, float scale, std::function<Drawn(float scale)> draw);

// The size of a text, wrapped at that width unless it is 0. Needs no window.
Vec MeasureText(const std::string& rich, const TextStyle& style, float width = 0);
}
