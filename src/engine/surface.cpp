#include "engine/material.hpp"
#include "engine/rows.hpp"

namespace engine {
// How bright the material is along the row at a height.
static std::function<Row(float y)> GrainOf(const std::string& name, Columns columns) {
  if (name == "wood")
    return [wood = WoodRows(columns)](float y) {
      Row row = wood.At(y);
      for (float& g : row) g = .74f + .34f * g;
      return row;
    };
  if (name == "felt")
    return [nap = CloudRows(columns * .8f), tufts = CloudRows(columns * .2f)](float y) {
      Row row = nap.At(y * .8f);
      const Row tuft = tufts.At(y / 3);
      for (size_t i = 0; i < row.size(); ++i) row[i] = .90f + .07f * row[i] + .05f * tuft[i];
      return row;
    };
  return [even = Row(size_t(columns.count), 1)](float) { return even; };
}

class PanelPicture {
 public:
  PanelPicture(const Surface& s, Vec size, float scale);
  Drawn Draw() const {
    const int rows = int(std::ceil(h + 2 * margin));
    return {ShadedRows(x.count, rows, [this](int y, auto row) { Shade(float(y) + .5f - margin, row); }),
            {margin, margin}};
  }

 private:
  // How much of each layer shows at a place.
  struct Covers {
    float shadow = 0, glow = 0, fill = 0, line = 0, border = 0;
  };
  Covers CoversAt(float x, float y) const;
  Layers Painted(const Covers& covers, Color fill, Color border, float grain) const;
  void Shade(float y, std::span<uint32_t> row) const;

  const Surface& s;
  float scale, w, h;
  float radius = std::min({s.radius * scale, w / 2, h / 2}), width = s.width * scale;
  float shadow = s.shadow * scale, glow = s.glow.a ? 24 * scale : 0, line = std::max(.5f, .75f * scale);
  float margin = std::ceil(std::max(shadow * 1.4f, glow)) + 2;
  bool opaque = s.top.a == 255 && s.bottom.a == 255;
  // From here inwards only the nearest edge matters, and behind it none does.
  float inside = std::max({radius, width + 1, s.line.a ? s.inset* scale + line + 1 : 0, opaque ? 1 : shadow * .6f});
  Columns x{int(std::ceil(w + 2 * margin)), .5f - margin, 1};
  std::vector<Covers> across;  // half way down
  std::function<Row(float y)> grain = GrainOf(s.grain, x * (1 / scale));
};

PanelPicture::PanelPicture(const Surface& s, Vec size, float scale)
    : s(s), scale(scale), w(size.x * scale), h(size.y * scale) {
  for (int i = 0; i < x.count; ++i) across.push_back(CoversAt(x[i], h / 2));
}

PanelPicture::Covers PanelPicture::CoversAt(float x, float y) const {
  const auto edge = [&](float dy) { return RoundBox(x - w / 2, y - dy - h / 2, w / 2, h / 2, radius); };
  const auto cover = [](float distance) { return std::clamp(.5f - distance, 0.f, 1.f); };
  const float d = edge(0);
  Covers covers{.fill = cover(d)};
  const bool hides = opaque && d <= -.5f;  // what lies below
  if (shadow > 0 && !hides) covers.shadow = .5f * std::pow(Soft(shadow, -shadow * .6f, edge(shadow * .35f)), 1.4f);
  if (glow > 0 && !hides) covers.glow = Soft(glow, 0, d);
  if (s.line.a) covers.line = cover(std::abs(d + s.inset * scale) - line);
  if (width > 0) covers.border = cover(std::abs(d + width / 2) - width / 2);
  return covers;
}

Layers PanelPicture::Painted(const Covers& covers, Color fill, Color border, float grain) const {
  Layers out;
  const auto paint = [&](Color c, float light, float cover) {
    if (cover > 0) out.Over(ToneOf(c) * light, cover * float(c.a) / 255);
  };
  paint({20, 9, 3, 255}, 1, covers.shadow);
  paint(s.glow, 1, covers.glow);
  paint(fill, grain, covers.fill);
  paint(s.line, 1, covers.line);
  paint(border, 1, covers.border);
  return out;
}

void PanelPicture::Shade(float y, std::span<uint32_t> row) const {
  const float t = std::clamp(y / h, 0.f, 1.f);
  const Color fill = Mixed(s.top, s.bottom, t), border = Mixed(s.border, s.borderLow.a ? s.borderLow : s.border, t);
  const Row bright = grain(y / scale);
  const bool isMiddle = y > inside + shadow * .35f && y < h - inside;
  const auto end = [&](int from, int to) {
    for (int i = from; i < to; ++i) {
      const Covers covers = isMiddle ? across[size_t(i)] : CoversAt(x[i], y);
      row[size_t(i)] = Painted(covers, fill, border, bright[size_t(i)]).Out();
    }
  };
  const int left = std::min(x.count, int(std::ceil(margin + inside))), right = std::max(left, int(margin + w - inside));
  end(0, left);
  // Between the ends only the grain changes.
  const Covers covers = CoversAt(w / 2, y);
  const Layers dark = Painted(covers, fill, border, 0), light = Painted(covers, fill, border, 1);
  const float a = std::max(dark.a, .002f);
  const Tone from{dark.r / a, dark.g / a, dark.b / a};
  const Tone by{light.r / a - from.r, light.g / a - from.g, light.b / a - from.b};
  for (int i = left; i < right; ++i) row[size_t(i)] = Packed(from + by * bright[size_t(i)], dark.a);
  end(right, x.count);
}

Drawn DrawSurface(const Surface& surface, Vec size, float scale) { return PanelPicture(surface, size, scale).Draw(); }
}
