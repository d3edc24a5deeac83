#include "table/look/Felt.hpp"

#include "engine/material.hpp"
#include "engine/painter.hpp"
#include "engine/template.hpp"

namespace cribbage {
using namespace engine;
REGISTER(Felt)

static Tone FeltAt(float x, float y, float fromRail, bool upperHalf, float lamp) {
  const float nap = .90f + .07f * Cloud(x * .8f, y * .8f) + .05f * Cloud(x / 5, y / 3) + .05f * Cloud(x / 60, y / 40);
  const float shade = upperHalf ? Soft(34, 0, fromRail) * .55f : Soft(12, 0, fromRail) * .40f;
  return Blend(Hex(0x1b543e), Hex(0x357c5a), std::clamp(lamp - .35f, 0.f, 1.f)) * (nap * (1 - shade));
}
static Tone RailAt(float x, float y, float lip, bool upperHalf) {
  if (lip < 2.2f) return Hex(0x1d0f08);
  const Tone wood = Blend(Hex(0x3a1f11), Hex(0x7b4a2a), WoodGrain(x, upperHalf ? y : y + 700));
  return wood * (upperHalf ? .80f + .35f * Soft(16, 3, lip) * Soft(0, 3, lip)
                           : .85f + .55f * Soft(9, 3, lip) * Soft(0, 2, lip));
}

void Felt::Draw(Painter& painter, Vec size) {
  const float edge = rail;
  painter.Computed(fmt::format("felt {} {} {}", size.x, size.y, rail), [size, edge](float scale) {
    return Drawn{
        Shaded(int(std::lround(size.x * scale)), int(std::lround(size.y * scale)),
               [=](int px, int py) {
                 const float x = (float(px) + .5f) / scale, y = (float(py) + .5f) / scale;
                 const float lx = (x - size.x / 2) / (size.x * .62f), ly = (y - size.y * .47f) / (size.y * .78f);
                 const float lamp = .42f + .80f * std::exp(-(lx * lx + ly * ly) * 1.35f);
                 const float inside = std::min(y - edge, size.y - edge - y);
                 const bool upper = y < size.y / 2;
                 Tone c = inside > 0 ? FeltAt(x, y, inside, upper, lamp) : RailAt(x, y, -inside, upper);
                 c = {c.r * lamp * 1.04f, c.g * lamp, c.b * lamp * .93f};
                 const float dither = (Grit(px, py) - .5f) / 255;
                 const auto channel = [&](float v) { return uint32_t(255 * std::clamp(v + dither, 0.f, 1.f) + .5f); };
                 return 0xff000000u | channel(c.r) << 16 | channel(c.g) << 8 | channel(c.b);
               }),
        {}};
  });
}
}
