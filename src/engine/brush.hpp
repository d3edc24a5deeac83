#pragma once
#include "engine/drawlist.hpp"

namespace engine {
// Paints commands on one strip of a picture in memory.
class Brush {
 public:
  Brush(Bitmap& on, PixelBox strip) : on(&on), strip(strip), clip(strip) {}
  void Use(Bitmap& other) { on = &other; }
  void Clip(PixelBox to);  // empty: the whole strip

  void Copy(const Bitmap& from, const DrawCommand& c);
  void Fill(const DrawCommand& c);
  void Triangles(const DrawList& list, const DrawCommand& c, const Bitmap* art);
  void Bend(const DrawCommand& c);
  void CopyTo(Bitmap& other, const PixelBox& part) const;
  void FadeOnto(Bitmap& below, uint8_t alpha, const PixelBox& part) const;
  void Soften(const Bitmap& below, const PixelBox& edge);  // from what was below it to what is there now

 private:
  struct Corner {
    Vec at, art;
    float color[4];  // multiplied by alpha
  };
  void CopyPlain(const Bitmap& from, const DrawCommand& c);
  void CopyTurned(const Bitmap& from, const DrawCommand& c);
  void Triangle(const Corner& a, const Corner& b, const Corner& c, const Bitmap* art);
  uint32_t* Row(int y) const { return &on->pixels[size_t(y) * size_t(on->w)]; }
  Bitmap* on;
  PixelBox strip, clip;
};
}
