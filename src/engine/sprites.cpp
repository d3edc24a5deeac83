#include "engine/sprites.hpp"

#include "engine/keepsakes.hpp"
#include "engine/mixer.hpp"

namespace engine {
static void Premultiply(Bitmap& bitmap) {
  for (uint32_t& c : bitmap.pixels) {
    const uint32_t a = c >> 24;
    if (a == 255) continue;
    const uint32_t rb = (c & 0xff00ff) * a + 0x800080, g = (c >> 8 & 0xff) * a + 0x80;
    c = a << 24 | (((rb + (rb >> 8 & 0xff00ff)) >> 8) & 0xff00ff) | (((g + (g >> 8)) >> 8 & 0xff) << 8);
  }
}

static uint64_t KeyOf(uint64_t family, float scale) {
  return (Mixer() << family << std::lround(scale * 1000)).sum;  // no two of them look different
}
static Drawn Finished(float scale, const Drawing& draw) {
  Drawn fresh = draw(scale);
  Premultiply(fresh.bitmap);
  return fresh;
}
static void Begin(uint64_t family, float scale, Drawing draw) {
  DrawAhead(KeyOf(family, scale), [scale, draw = std::move(draw)] { return Finished(scale, draw); });
}
static std::unordered_map<uint64_t, float> expected;  // families that nobody has shown yet, and for which scale
void DrawAhead(uint64_t family, float scale, Drawing draw) {
  expected[family] = scale;
  Begin(family, scale, std::move(draw));
}

const Sprite* Sprites::Make(Family& family, float scale, const Drawing& draw) {
  if (family.coming == scale) family.coming = 0;
  auto drawn = DrawOnce(KeyOf(family.key, scale), [&] { return Finished(scale, draw); });
  bytes += drawn->bitmap.pixels.size() * 4;
  auto sprite = std::make_unique<Sprite>();
  sprite->scale = scale;
  sprite->corner = drawn->corner;
  sprite->used = frame;
  sprite->texture = upload(std::move(drawn));
  return family.made.emplace_back(std::move(sprite)).get();
}

// Asked for at the same scale in two frames, one after the other.
bool Sprites::Rests(Family& family, float scale) {
  for (auto& [asked, at] : family.asked)
    if (asked == scale) return std::exchange(at, frame) == frame - 1 && bytes <= enoughForThisFrame;
  if (family.asked.size() > 8) family.asked.erase(family.asked.begin());
  family.asked.emplace_back(scale, frame);
  return false;
}

const Sprite* Sprites::Get(uint64_t key, float scale, float settled, Haste haste,
                           const std::function<Drawing()>& order) {
  Family& family = families[key];
  family.key = key;
  family.used = frame;
  // What moves in is seldom at its final size yet: it starts with what was drawn for that.
  if (family.made.empty() && family.coming <= 0 && haste == Haste::UnlessAnother)
    if (const auto ahead = expected.extract(key); ahead && ahead.mapped() >= .6f * scale)
      family.coming = ahead.mapped();
  if (family.coming > 0 && (IsDrawn(KeyOf(key, family.coming)) || (family.made.empty() && haste != Haste::None)))
    Make(family, family.coming, order());
  constexpr float kSmall = .3f, kNearly = .95f;  // beyond them it is meant to have that size
  if (family.made.empty() && scale > kSmall * settled && scale < kNearly * settled) scale = settled;
  Sprite* nearest = nullptr;
  for (auto& sprite : family.made) {
    const float off = std::abs(sprite->scale / scale - 1);
    if (off < .004f) return sprite->used = frame, sprite.get();
    if (!nearest || off < std::abs(nearest->scale / scale - 1)) nearest = sprite.get();
  }
  if (nearest) nearest->used = frame;
  // What grows out of nothing would be a blur until it rests.
  if (nearest && nearest->scale >= .6f * scale && !Rests(family, scale)) return nearest;
  if (haste == Haste::Now || (haste == Haste::UnlessAnother && !nearest)) return Make(family, scale, order());
  if (family.coming <= 0) {
    family.coming = scale;
    ForgetDrawn(KeyOf(key, scale));
    Begin(key, scale, order());
  }
  return nearest;
}

bool Sprites::NextFrame() {
  constexpr size_t kEnough = 16u << 20;
  constexpr long kLongAgo = 240;
  enoughForThisFrame = bytes + (256u << 10);
  if (++frame % 60 || bytes < kEnough) return true;
  size_t dropped = 0;
  for (auto& [key, family] : families)
    dropped += std::erase_if(family.made, [&, key = key](auto& sprite) {
      if (frame - sprite->used < kLongAgo) return false;
      bytes -= size_t(sprite->texture->w) * size_t(sprite->texture->h) * 4;
      ForgetDrawn(KeyOf(key, sprite->scale));
      return true;
    });
  std::erase_if(families, [&](auto& entry) { return frame - entry.second.used >= kLongAgo; });
  return dropped == 0;
}
}
