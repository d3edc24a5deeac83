#include "table/look/PegBoard.hpp"

#include "engine/material.hpp"
#include "engine/rows.hpp"

namespace cribbage {
using namespace engine;

// Holes stand in groups of five and streets of thirty.
static float StepOf(float hole) {
  return hole < 1 ? hole : hole + .9f + .55f * std::floor((hole - 1) / 5) + std::floor((hole - 1) / 30);
}

float BoardShape::Along(float hole) const {
  const float from = StepOf(first > 0 ? first : -1), left = (first > 0 ? 46 : 96) * k, right = 92 * k;
  return left + (StepOf(hole) - from) / (StepOf(121) - from) * (size.x - left - right);
}

class BoardPicture {
 public:
  BoardPicture(const BoardShape& shape, float scale, Light light);
  Drawn Draw() const {
    return {ShadedRows(x.count, int((s.size.y + 2 * margin) * scale),
                       [&](int y, auto row) { Shade((float(y) + .5f) / scale - margin, row); }),
            {left * scale, margin * scale}};
  }

 private:
  struct Column {
    float x, lamp, toHole;
    int street;
    bool cap;
  };
  float Cover(float distance) const { return std::clamp(.5f - distance * scale, 0.f, 1.f); }
  float Plank(float x, float y) const {
    const float cut = s.first > 0 ? 400 * s.k : 0;
    return RoundBox(x - (s.size.x - cut) / 2, y - s.top / 2, (s.size.x + cut) / 2, s.top / 2, 15 * s.k);
  }
  float ShadowAt(float x, float y) const { return .66f * Soft(24 * s.k, -14 * s.k, Plank(x, y - s.thick - 9 * s.k)); }
  Column ColumnAt(float x) const;
  void Shade(float y, std::span<uint32_t> row) const;
  uint32_t Pixel(const Column& column, float y, float grain, float sideGrain) const;
  Tone Wood(const Column& column, float y, float grain) const;
  void Screws(Tone& c, float x, float y) const;
  void Tracks(Tone& c, const Column& column, float y) const;
  void Brass(Tone& c, float x, float y) const;

  static constexpr Tone kShadow{.02f, .012f, .008f};
  const BoardShape& s;
  float scale;
  Light light;
  float margin = 36 * s.k, left = margin + (s.first > 0 ? 150 * s.k : 0);  // cut open, it runs on to the left
  Columns x{int((s.size.x + left + margin) * scale), .5f / scale - left, 1 / scale};
  float lines[3] = {s.Line(30), s.Line(60), s.Line(90)}, win = s.Win(), hole = s.Hole();
  std::vector<float> holes;
  float begin = 0, end = 0;
  std::vector<Column> columns;
  std::vector<WoodRows> streets;  // each cut from a plank of its own
  WoodRows side{x * 1.1f};
};

BoardPicture::BoardPicture(const BoardShape& shape, float scale, Light light) : s(shape), scale(scale), light(light) {
  for (int i = -1; i <= 120; ++i)
    if (float(i) >= s.first || s.first <= 0) holes.push_back(s.Along(float(i)));
  begin = s.first > 0 ? -300 * s.k : holes.front() - 19 * s.k;
  end = holes.back() + 17 * s.k;
  int lengths[4] = {};
  for (int i = 0; i < x.count; ++i) ++lengths[columns.emplace_back(ColumnAt(x[i])).street];
  for (int street = 0, from = 0; street < 4; from += lengths[street++])
    streets.emplace_back(Columns{lengths[street], x[from] + float(street) * 613, x.step});
}

BoardPicture::Column BoardPicture::ColumnAt(float x) const {
  const float aside = (x - s.size.x / 2) / (s.size.x * .5f);
  const auto after = std::ranges::lower_bound(holes, x);
  const float next = after == holes.end() ? 1e9f : *after - x, last = after == holes.begin() ? 1e9f : x - after[-1];
  return {.x = x,
          .lamp = s.first > 0 ? 1.04f : .74f + .36f * std::exp(-aside * aside * 1.3f),
          .toHole = std::min(next, last),
          .street = int(std::ranges::count_if(lines, [x](float line) { return x > line; })),
          .cap = x > end + 4 * s.k || (s.first <= 0 && x < begin - 4 * s.k)};
}

void BoardPicture::Shade(float y, std::span<uint32_t> row) const {
  const float aside = std::min(std::abs(y - s.rows[0]), std::abs(y - s.rows[1]));
  if (light != Light::Dark && aside > s.groove + 2 * s.k) {
    std::ranges::fill(row, 0);
    return;
  }
  if (y < -1 / scale || y > s.size.y + 1 / scale) {
    for (size_t i = 0; i < row.size(); ++i) row[i] = Packed(kShadow, ShadowAt(columns[i].x, y));
    return;
  }
  const Row sideGrain = side.At(y * .6f + 300);
  size_t i = 0;
  for (size_t street = 0; street < streets.size(); ++street)
    for (const float grain : streets[street].At(y * 1.3f + float(street) * 90)) {
      row[i] = Pixel(columns[i], y, grain, sideGrain[i]);
      ++i;
    }
}

uint32_t BoardPicture::Pixel(const Column& column, float y, float grain, float sideGrain) const {
  const float k = s.k, x = column.x, d = Plank(x, y);
  Layers out;
  if (Cover(d) < 1) {
    const float front = Plank(x, y - s.thick);
    out.Over(kShadow, ShadowAt(x, y));
    const Tone wood = Blend(Hex(0x24120a), Hex(0x57321c), sideGrain);
    out.Over(wood * ((1 - .35f * Soft(s.top, s.size.y, y)) * column.lamp), Cover(front));
  }
  if (d > 1) return out.Out();
  Tone c = Wood(column, y, grain);
  Tracks(c, column, y);
  Brass(c, x, y);
  // The lamp hangs above: upper and lower edge catch its light.
  if (d > -4.5f * k)
    c = c * (1 + Soft(-4.5f * k, -.5f * k, d) * (y < s.top * .5f ? .55f : y > s.top - 8 * k ? .75f : 0));
  if (Cover(d) == 1) return Packed(c * column.lamp);
  out.Over(c * column.lamp, Cover(d));
  return out.Out();
}

Tone BoardPicture::Wood(const Column& column, float y, float grain) const {
  Tone c = column.cap          ? Blend(Hex(0x2d170c), Hex(0x5d351d), grain)
           : column.street % 2 ? Blend(Hex(0x653a20), Hex(0x9c6238), grain)
                               : Blend(Hex(0x482715), Hex(0x744527), grain);
  c = c * (1.06f - .14f * y / s.top);
  if (column.cap) Screws(c, column.x, y);
  return c;
}

void BoardPicture::Screws(Tone& c, float x, float y) const {
  const float k = s.k;
  for (float sx : {16 * k, s.size.x - 16 * k})
    for (float sy : {16 * k, s.top - 16 * k}) {
      const float r = std::hypot(x - sx, y - sy) - 4.6f * k;
      if (r > 2 * k) continue;
      const Tone metal = Blend(Hex(0x7a4e18), Hex(0xf6d488), std::clamp(.5f - (y - sy) / (9 * k), 0.f, 1.f));
      const bool slit = std::abs(x - sx + (y - sy) * .6f) < .9f * k;
      c = Blend(c * (1 - .5f * Soft(2 * k, 0, r)), metal * (slit ? .45f : 1), Cover(r));
    }
}

void BoardPicture::Tracks(Tone& c, const Column& column, float y) const {
  const float k = s.k, x = column.x;
  for (int side = 0; side < 2; ++side) {
    const float dy = y - s.rows[side];
    if (std::abs(dy) > s.groove + 2 * k) continue;
    const float in = RoundBox(x - (begin + end) / 2, dy, (end - begin) / 2, s.groove, s.groove);
    if (in > 2 * k) continue;
    if (in > 0) {
      c = c * (dy > 0 ? 1 + .5f * Soft(2 * k, 0, in) : 1 - .25f * Soft(2 * k, 0, in));
      continue;
    }
    if (light == Light::Dark) {
      c = c * .42f;
    } else {
      const float bulge = .5f + .5f * std::cos(dy / s.groove * 2.4f + .7f);
      const Tone glow = side ? Blend(Hex(0xb27a24), Hex(0xf3d283), bulge) : Hex(0xfff3d6);
      c = Blend(c, glow, side ? .92f : .82f) * (light == Light::Passed ? .86f : 1);
    }
    c = c * (1 - .42f * Soft(-6 * k, 0, in) * (dy < 0 ? 1 : .2f));
    const float r = std::hypot(column.toHole, dy) - hole;
    if (r > 1.6f * k) continue;
    if (light != Light::Dark) {
      c = Blend(c, side ? Hex(0x5c3506) : Hex(0x9a7b4c), .85f * Cover(r));
    } else {
      if (dy > 0) c = Blend(c, Hex(0xd39a62), .55f * Soft(1.6f * k, 0, r));
      c = Blend(c, Hex(0x0d0603), Cover(r));
    }
  }
}

// The skunk lines, the thin line of the first street and the ring of the last hole.
void BoardPicture::Brass(Tone& c, float x, float y) const {
  const float k = s.k;
  for (const float& line : lines) {
    const bool isSkunk = &line > lines;
    const float away = std::abs(x - line) - (isSkunk ? 2.3f : .9f) * k;
    if (away >= 1.5f * k) continue;
    const Tone brass = Blend(Hex(0x9c6a22), Hex(0xffe39a), .5f + .5f * std::sin(y / s.top * 5 + x * .01f));
    c = Blend(c * (1 - .3f * Soft(1.5f * k, 0, away)), isSkunk ? brass : Hex(0x22110a), Cover(away));
  }
  if (x < win - 27 * k) return;
  const float ring = std::hypot(x - win, y - s.top / 2);
  if (ring > 27 * k) return;
  const float light_ = .5f - (y - s.top / 2) / (44 * k) + .12f * std::sin(ring / k);
  const Tone metal = Blend(Hex(0x8a5a1c), Hex(0xffe7a4), std::clamp(light_, 0.f, 1.f));
  c = Blend(c, Hex(0x140a05), .6f * Soft(27 * k, 23 * k, ring));
  c = Blend(c, metal, Cover(ring - 23 * k));
  c = Blend(c, metal * .55f, Cover(std::abs(ring - 17 * k) - .8f * k));
  c = Blend(c, Hex(0x0d0603), Cover(ring - 8.5f * k));
}

Drawn DrawBoard(const BoardShape& shape, float scale, Light light) { return BoardPicture(shape, scale, light).Draw(); }
}
