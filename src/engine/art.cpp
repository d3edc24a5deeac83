#include <SDL_image.h>

#include <atomic>

#include "engine/bitmap.hpp"
#include "engine/files.hpp"
#include "engine/parallel.hpp"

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

static SDL_Surface* Decoded(std::string_view file, int vectorWidth = 0) {
  SDL_RWops* in = SDL_RWFromConstMem(file.data(), int(file.size()));
  SDL_Surface* surface = vectorWidth ? IMG_LoadSizedSVG_RW(in, vectorWidth, 0) : IMG_Load_RW(in, 0);
  if (in) SDL_RWclose(in);
  return surface;
}
// As the header says: a few bytes can unfold to more than the memory holds. Nothing for what is no PNG or JPEG.
static std::optional<Vec> SizeOf(std::string_view file) {
  const auto number = [file](size_t at, size_t bytes) {
    uint32_t sum = 0;
    for (size_t i = 0; i < bytes; ++i) sum = sum << 8 | uint8_t(at + i < file.size() ? file[at + i] : 0);
    return sum;
  };
  if (file.starts_with("\x89PNG")) return Vec{float(number(16, 4)), float(number(20, 4))};
  if (!file.starts_with("\xff\xd8")) return std::nullopt;
  for (size_t at = 2; at + 9 < file.size(); at += 2 + number(at + 2, 2)) {
    while (at + 9 < file.size() && number(at, 2) == 0xffff) ++at;  // markers may be padded
    const uint32_t marker = number(at, 2);
    if (marker >> 8 != 0xff) return std::nullopt;
    const bool isTable = marker == 0xffc4 || marker == 0xffc8 || marker == 0xffcc;
    if (marker >= 0xffc0 && marker <= 0xffcf && !isTable)
      return Vec{float(number(at + 7, 2)), float(number(at + 5, 2))};
  }
  return std::nullopt;
}
std::optional<Bitmap> DecodePicture(std::string_view file) {
  constexpr float kLargestSide = 4096;
  const auto size = SizeOf(file);
  if (!size || size->x > kLargestSide || size->y > kLargestSide) return std::nullopt;
  SDL_Surface* surface = Decoded(file);
  if (!surface) return std::nullopt;
  return Taken(surface);
}

// A drawing of shapes: what it shows, and the text that follows.
struct Vectors {
  Box view;
  std::string_view shapes;
  explicit Vectors(std::string_view svg) {
    const size_t from = svg.find("viewBox=\""), end = svg.find('>', from);
    if (end == svg.npos || std::sscanf(&svg[from], "viewBox=\"%f %f %f %f\"", &view.x, &view.y, &view.w, &view.h) < 4 ||
        view.w <= 0)
      throw std::runtime_error("no view box");
    shapes = svg.substr(end + 1);
  }
  // SDL draws on one core only, so each takes some of the rows.
  Bitmap Draw(int width) const {
    const float scale = float(width) / view.w;
    Bitmap bitmap(width, std::max(1, int(std::ceil(view.h * scale - .01f))));
    constexpr int kWorthSharing = 1 << 15, kMostParts = 16;
    const int parts = std::clamp(bitmap.w * bitmap.h / kWorthSharing, 1, kMostParts);
    std::atomic<bool> isSound = true;
    InParallel(parts, [&](int part) {
      const int top = bitmap.h * part / parts, rows = bitmap.h * (part + 1) / parts - top;
      const auto svg = fmt::format("<svg viewBox=\"{} {} {} {}\">{}", view.x, view.y + float(top) / scale, view.w,
                                   float(rows) / scale, shapes);
      SDL_Surface* drawn = Decoded(svg, width);
      if (!drawn) return void(isSound = false);
      SDL_ConvertPixels(std::min(drawn->w, width), std::min(drawn->h, rows), drawn->format->format, drawn->pixels,
                        drawn->pitch, SDL_PIXELFORMAT_ARGB8888, &bitmap.At(0, top), width * 4);
      SDL_FreeSurface(drawn);
    });
    if (!isSound) throw std::runtime_error("a damaged drawing");
    return bitmap;
  }
};

static std::string ArtBytes(const std::string& name) {
  auto bytes = ReadFile(ArtFile(name));
  if (!bytes) throw std::runtime_error("no picture " + name);
  return std::move(*bytes);
}
static bool IsVectors(const std::string& name) { return ArtFile(name).ends_with(".svg"); }

Bitmap DrawArt(const std::string& name, int width) {
  const std::string bytes = ArtBytes(name);
  if (IsVectors(name)) return Vectors(bytes).Draw(width);
  const auto picture = DecodePicture(bytes);
  if (!picture) throw std::runtime_error("no picture " + name);
  return Shrunk(*picture, float(width) / float(picture->w));
}

float ArtHeight(const std::string& name) {
  static std::map<std::string, float> known;
  auto [it, fresh] = known.try_emplace(name, 1.f);
  if (fresh) {
    const std::string bytes = ArtBytes(name);
    if (IsVectors(name)) {
      const Box view = Vectors(bytes).view;
      it->second = view.h / view.w;
    } else if (const auto picture = DecodePicture(bytes)) {
      it->second = float(picture->h) / float(picture->w);
    }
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
  std::filesystem::create_directories(std::filesystem::absolute(file).parent_path());
  const bool saved = surface && IMG_SavePNG(surface, part.c_str()) == 0;
  SDL_FreeSurface(surface);
  if (!saved) throw std::runtime_error("can't write " + file);
  std::filesystem::rename(part, file);
}
}
