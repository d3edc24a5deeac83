#include "engine/sprites.hpp"

namespace engine {
const Sprite& Sprites::Make(Family& family, float scale, const std::function<Drawn(float scale)>& draw) {
  const Drawn drawn = draw(scale);
  const Bitmap& bitmap = drawn.bitmap;
  Sprite sprite{.w = bitmap.w, .h = bitmap.h, .scale = scale, .corner = drawn.corner};
  sprite.texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, bitmap.w, bitmap.h);
  if (!sprite.texture) throw std::runtime_error(SDL_GetError());
  SDL_UpdateTexture(sprite.texture, nullptr, bitmap.pixels.data(), bitmap.w * 4);
  const bool solid = std::all_of(bitmap.pixels.begin(), bitmap.pixels.end(), [](uint32_t c) { return c >> 24 == 255; });
  SDL_SetTextureBlendMode(sprite.texture, solid ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
  SDL_SetTextureScaleMode(sprite.texture, SDL_ScaleModeLinear);
  bytes += bitmap.pixels.size() * 4;
  return family.made.emplace_back(sprite);
}

const Sprite& Sprites::Get(uint64_t key, float scale, const std::function<Drawn(float scale)>& draw) {
  Family& family = families[key];
  family.used = frame;
  const Sprite* nearest = nullptr;
  for (auto& sprite : family.made) {
    const float off = std::abs(sprite.scale / scale - 1);
    if (off < .004f) return sprite;
    if (!nearest || off < std::abs(nearest->scale / scale - 1)) nearest = &sprite;
  }
  if (!nearest) return Make(family, scale, draw);
  for (auto& [asked, at] : family.asked)
    if (asked == scale) {
      if (at == frame) return *nearest;
      return Make(family, scale, draw);
    }
  if (family.asked.size() > 8) family.asked.erase(family.asked.begin());
  family.asked.emplace_back(scale, frame);
  return *nearest;
}

void Sprites::NextFrame() {
  ++frame;
  constexpr size_t kEnough = 96u << 20;
  constexpr long kLongAgo = 600;
  if (bytes < kEnough || frame % 60) return;
  std::erase_if(families, [&](auto& entry) {
    if (frame - entry.second.used < kLongAgo) return false;
    for (auto& sprite : entry.second.made) {
      bytes -= size_t(sprite.w) * size_t(sprite.h) * 4;
      SDL_DestroyTexture(sprite.texture);
    }
    ++generation;
    return true;
  });
}

void Sprites::Clear() {
  for (auto& [key, family] : families)
    for (auto& sprite : family.made) SDL_DestroyTexture(sprite.texture);
  families.clear();
  bytes = 0;
  ++generation;
}
}
