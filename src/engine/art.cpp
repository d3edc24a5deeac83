#include <SDL_image.h>

#include "engine/bitmap.hpp"

namespace engine {
static Bitmap Taken(SDL_Surface* surface) {
  SDL_Surface* plain = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_ARGB8888, 0);
  SDL_FreeSurface(surface);
  Bitmap bitmap = Bitmap::ToBeFilled(plain->w, plain->h);
  for (int y = 0; y < plain->h; ++y)
    std::memcpy(&bitmap.At(0, y), static_cast<const uint8_t*>(plain->pixels) + y * plain->pitch, size_t(plain->w) * 4);
  SDL_FreeSurface(plain);
  return bitmap;
}

Bitmap Shrunk(const Bitmap& from, float scale) {
  if (scale >= 1) return from;
  Bitmap to(std::max(1, int(float(from.w) * scale)), std::max(1, int(float(from.h) * scale)));
  const auto edge = [&](int i, int most) { return std::min(most, int(float(i) / scale)); };
  for (int y = 0; y < to.h; ++y)
    for (int x = 0; x < to.w; ++x) {
      const int x0 = edge(x, from.w - 1), x1 = std::max(x0 + 1, edge(x + 1, from.w));
      const int y0 = edge(y, from.h - 1), y1 = std::max(y0 + 1, edge(y + 1, from.h));
      uint32_t sum[3]{}, alpha = 0;
      for (int v = y0; v < y1; ++v)
        for (int u = x0; u < x1; ++u) {
          const uint32_t c = from.At(u, v), a = c >> 24;
          alpha += a;
          for (int i = 0; i < 3; ++i) sum[i] += a * (c >> (8 * i) & 255);
        }
      if (!alpha) continue;
      to.At(x, y) =
          alpha / uint32_t((x1 - x0) * (y1 - y0)) << 24 | sum[2] / alpha << 16 | sum[1] / alpha << 8 | sum[0] / alpha;
    }
  return to;
}

std::optional<Bitmap> DecodePicture(std::string_view file) {
  SDL_Surface* surface = IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1);
  if (!surface) return std::nullopt;
  return Taken(surface);
}

Bitmap DrawArt(const std::string& name, int width) {
  const std::string file = ArtFile(name);
  SDL_RWops* in = file.empty() ? nullptr : SDL_RWFromFile(file.c_str(), "rb");
  SDL_Surface* surface = !in                      ? nullptr
                         : file.ends_with(".svg") ? IMG_LoadSizedSVG_RW(in, width, 0)
                                                  : IMG_Load_RW(in, 0);
  if (in) SDL_RWclose(in);
  if (!surface) throw std::runtime_error("no picture " + name);
  const float scale = float(width) / float(surface->w);
  return Shrunk(Taken(surface), file.ends_with(".svg") ? 1 : scale);
}

float ArtHeight(const std::string& name) {
  static std::map<std::string, float> known;
  auto [it, fresh] = known.try_emplace(name, 1.f);
  if (fresh) {
    const Bitmap small = DrawArt(name, 64);
    it->second = float(small.h) / float(small.w);
  }
  return it->second;
}

static SDL_Surface* SurfaceOf(const Bitmap& bitmap) {
  auto* pixels = const_cast<uint32_t*>(bitmap.pixels.data());
  return SDL_CreateRGBSurfaceWithFormatFrom(pixels, bitmap.w, bitmap.h, 32, bitmap.w * 4, SDL_PIXELFORMAT_ARGB8888);
}
std::string EncodeJpeg(const Bitmap& bitmap, uint32_t paper) {
  constexpr int kQuality = 88;
  std::string file(size_t(bitmap.w) * size_t(bitmap.h) * 4 + 4096, 0);
  SDL_Surface *drawn = SurfaceOf(bitmap),
              *flat = SDL_CreateRGBSurfaceWithFormat(0, bitmap.w, bitmap.h, 24, SDL_PIXELFORMAT_RGB24);
  SDL_RWops* out = SDL_RWFromMem(file.data(), int(file.size()));
  bool done = drawn && flat && out;
  if (done) {
    SDL_FillRect(flat, nullptr, SDL_MapRGB(flat->format, uint8_t(paper >> 16), uint8_t(paper >> 8), uint8_t(paper)));
    done = SDL_BlitSurface(drawn, nullptr, flat, nullptr) == 0 && IMG_SaveJPG_RW(flat, out, 0, kQuality) == 0;
    file.resize(size_t(SDL_RWtell(out)));
  }
  SDL_FreeSurface(drawn), SDL_FreeSurface(flat);
  if (out) SDL_RWclose(out);
  if (!done) throw std::runtime_error(fmt::format("no JPEG: {}", SDL_GetError()));
  return file;
}

void SavePng(const Bitmap& bitmap, const std::string& file) {
  SDL_Surface* surface = SurfaceOf(bitmap);
  const std::string part = file + ".part";  // whoever watches the file never sees half of it
  const bool saved = surface && IMG_SavePNG(surface, part.c_str()) == 0;
  SDL_FreeSurface(surface);
  if (!saved) throw std::runtime_error("can't write " + file);
  std::filesystem::rename(part, file);
}
}
