#pragma once
#include "engine/drawlist.hpp"

namespace engine {
// Of a picture in memory, from `top` on.
struct PixelRows {
  uint32_t* pixels = nullptr;
  int w = 0, top = 0;
  uint32_t* Row(int y) const { return pixels + std::ptrdiff_t(y - top) * w; }
};

// Paints commands on one strip of a picture.
class Brush {
 public:
  Brush(const PixelRows& on, PixelBox strip) : on(on), strip(strip), clip(strip) {}
  void Use(const PixelRows& other) { on = other; }
  void Clip(PixelBox to);  // empty: the whole strip

  void Copy(const Bitmap& from, const DrawCommand& c);
  void Fill(const DrawCommand& c);
  void Triangles(const DrawList& list, const DrawCommand& c, const Bitmap* art);
  void Bend(const DrawCommand& c);
  void CopyTo(const PixelRows& other, const PixelBox& part) const;
  void FadeOnto(const PixelRows& below, uint8_t alpha, const PixelBox& part) const;
  void Soften(const PixelRows& below, const PixelBox& edge);  // from what was below it to what is there now

 private:
  struct Corner {
    Vec at, art;
    float color[4];  // multiplied by alpha
  };
  void CopyPlain(const Bitmap& from, const DrawCommand& c);
  void CopyTurned(const Bitmap& from, const DrawCommand& c);
  void Triangle(const Corner& a, const Corner& b, const Corner& c, const Bitmap* art);
  uint32_t* Row(int y) const { return on.Row(y); }
  PixelRows on;
  PixelBox strip, clip;
};
}
