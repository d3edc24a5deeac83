#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/largepages.hpp"
#include "engine/theme.hpp"

namespace engine {
// A picture in memory: 0xAARRGGBB, colours not multiplied by alpha.
struct Bitmap {
  int w = 0, h = 0;
  std::vector<uint32_t, LargePages<uint32_t>> pixels;
  Bitmap() = default;
  Bitmap(int w, int h, uint32_t fill = 0) : w(w), h(h), pixels(size_t(w) * size_t(h), fill) {}
  static Bitmap ToBeFilled(int w, int h) {  // whatever stood in its memory
    Bitmap bitmap;
    bitmap.w = w, bitmap.h = h;
    bitmap.pixels.resize(size_t(w) * size_t(h));
    return bitmap;
  }
  uint32_t& At(int x, int y) { return pixels[size_t(y) * size_t(w) + size_t(x)]; }
  uint32_t At(int x, int y) const { return pixels[size_t(y) * size_t(w) + size_t(x)]; }
};

Bitmap Shrunk(const Bitmap& from, float scale);  // each pixel the average of what it covers

// Computed pixel by pixel, on all cores.
Bitmap Shaded(int w, int h, const std::function<uint32_t(int x, int y)>& shade);

// A drawing together with the place of its object's corner in it, in pixels.
struct Drawn {
  Bitmap bitmap;
  Vec corner;
};
Drawn DrawSurface(const Surface& surface, Vec size, float scale);
Drawn DrawText(const std::string& rich, const TextStyle& style, Color color, Align align, Vec size, float scale,
               float from = -1e9f, float to = 1e9f);  // only the lines between, in units from above
Bitmap DrawArt(const std::string& name, int width);   // as high as its proportions ask
float ArtHeight(const std::string& name);             // for a width of 1
bool TextFits(const std::string& rich, const TextStyle& style, Vec size);
std::optional<Bitmap> DecodePicture(std::string_view file);  // the bytes of a PNG, JPG ...; nothing when damaged
void SavePng(const Bitmap& bitmap, const std::string& file);
std::string EncodeJpeg(const Bitmap& bitmap, uint32_t paper = 0xffffffff);  // paper: behind what is transparent
}
