/*
 * Draws a photo so that it covers a given size, with a round edge if wanted. DrawOwnPhoto hands
 * the work to Painter::Computed; DrawPhoto first shrinks the photo, then Between blends the four
 * nearest pixels for each pixel drawn.
 */
#include "engine/photo.hpp"

#include "engine/bitmap.hpp"
#include "engine/painter.hpp"
#include "engine/widgets.hpp"

namespace engine {
Photo::Photo(Bitmap taken) : bitmap(std::make_shared<const Bitmap>(std::move(taken))) {
  static long last = 0;
  // A new number for each photo taken keeps its pictures apart from others in the key for
  // Computed.
  id = ++last;
}

static uint32_t Mix(uint32_t a, uint32_t b, float t) {
  uint32_t mixed = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    const float from = float(a >> shift & 255), to = float(b >> shift & 255);
    mixed |= uint32_t(std::lround(from + (to - from) * t)) << shift;
  }
  return mixed;
}
static uint32_t Between(const Bitmap& from, Vec at) {
  at = {std::clamp(at.x, 0.f, float(from.w - 1)), std::clamp(at.y, 0.f, float(from.h - 1))};
  const int x = int(at.x), y = int(at.y), right = std::min(x + 1, from.w - 1), low = std::min(y + 1, from.h - 1);
  const float across = at.x - float(x), down = at.y - float(y);
  return Mix(Mix(from.At(x, y), from.At(right, y), across), Mix(from.At(x, low), from.At(right, low), across), down);
}

// The middle of the photo fills the size; what is too wide or too high is cut off.
static Drawn DrawPhoto(const Bitmap& photo, Vec size, bool round, float scale) {
  const int w = std::max(1, int(std::lround(size.x * scale))), h = std::max(1, int(std::lround(size.y * scale)));
  // The larger ratio covers both sides: 400 by 300 into 100 by 100 gives 1/3, so 133 by 100, and
  // 33 of the width are cut off.
  const float zoom = std::max(float(w) / float(photo.w), float(h) / float(photo.h));
  const Bitmap near = Shrunk(photo, zoom);
  // Measured from what Shrunk returned, so any scaling left over is done by Between.
  const float rest = std::max(float(w) / float(near.w), float(h) / float(near.h));
  const float radius = float(std::min(w, h)) / 2;
  return {Shaded(w, h,
                 [&](int x, int y) {
                   const Vec off{float(x) + .5f - float(w) / 2, float(y) + .5f - float(h) / 2};
                   const uint32_t color =
                       Between(near, {float(near.w) / 2 + off.x / rest - .5f, float(near.h) / 2 + off.y / rest - .5f});
                   // The edge fades over one pixel: full half a pixel inside the radius, nothing
                   // half a pixel outside.
                   const float inside = round ? std::clamp(radius - off.Length() + .5f, 0.f, 1.f) : 1;
                   return (color & 0xffffff) | uint32_t(std::lround(float(color >> 24) * inside)) << 24;
                 }),
          {}};
}

void Picture::DrawOwnPhoto(Painter& painter, Vec size) const {
  if (photo.Pixels().pixels.empty()) return;
  painter.Computed(fmt::format("photo {} {} {} {}", photo.Id(), size.x, size.y, round),
                   [this, size](float scale) { return DrawPhoto(photo.Pixels(), size, round, scale); });
}
}
