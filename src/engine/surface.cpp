#include "engine/bitmap.hpp"
#include "engine/material.hpp"
#include "engine/parallel.hpp"

namespace engine {
Bitmap Shaded(int w, int h, const std::function<uint32_t(int x, int y)>& shade) {
  Bitmap bitmap = Bitmap::ToBeFilled(std::max(1, w), std::max(1, h));
  constexpr int kRows = 8;
  InParallel((bitmap.h + kRows - 1) / kRows, [&](int part) {
    for (int y = part * kRows; y < std::min(bitmap.h, (part + 1) * kRows); ++y)
      for (int x = 0; x < bitmap.w; ++x) bitmap.At(x, y) = shade(x, y);
  });
  return bitmap;
}

static float GrainOf(const std::string& name, float x, float y) {
  if (name == "wood") return .74f + .34f * WoodGrain(x, y);
  if (name == "felt") return .90f + .07f * Cloud(x * .8f, y * .8f) + .05f * Cloud(x / 5, y / 3);
  return 1;
}

Drawn DrawSurface(const Surface& s, Vec size, float scale) {
  const float w = size.x * scale, h = size.y * scale;
  const float radius = std::min({s.radius * scale, w / 2, h / 2});
  const float shadow = s.shadow * scale, glow = s.glow.a ? 24 * scale : 0, width = s.width * scale;
  const float margin = std::ceil(std::max(shadow * 1.4f, glow)) + 2;
  const Color low = s.borderLow.a ? s.borderLow : s.border;
  const bool opaque = s.top.a == 255 && s.bottom.a == 255;
  const auto shade = [&](int px, int py) {
    const float x = float(px) + .5f - margin, y = float(py) + .5f - margin;
    const auto edge = [&](float dy) { return RoundBox(x - w / 2, y - dy - h / 2, w / 2, h / 2, radius); };
    const float d = edge(0), t = std::clamp(y / h, 0.f, 1.f);
    const auto cover = [](float distance) { return std::clamp(.5f - distance, 0.f, 1.f); };
    Layers out;
    const auto paint = [&](Color c, float k) { out.Over(ToneOf(c), k * float(c.a) / 255); };
    const bool hides = opaque && d <= -.5f;  // what lies below
    if (shadow > 0 && !hides)
      out.Over(Hex(0x140903), .5f * std::pow(Soft(shadow, -shadow * .6f, edge(shadow * .35f)), 1.4f));
    if (glow > 0 && !hides) paint(s.glow, Soft(glow, 0, d));
    if (s.top.a || s.bottom.a) {
      const Color fill = Mixed(s.top, s.bottom, t);
      out.Over(ToneOf(fill) * GrainOf(s.grain, x / scale, y / scale), cover(d) * float(fill.a) / 255);
    }
    if (s.line.a) paint(s.line, cover(std::abs(d + s.inset * scale) - std::max(.5f, .75f * scale)));
    if (width > 0) paint(Mixed(s.border, low, t), cover(std::abs(d + width / 2) - width / 2));
    return out.Out();
  };
  return {Shaded(int(std::ceil(w + 2 * margin)), int(std::ceil(h + 2 * margin)), shade), {margin, margin}};
}
}
