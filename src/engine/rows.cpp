#include "engine/rows.hpp"

#include "engine/material.hpp"
#include "engine/parallel.hpp"

namespace engine {
Bitmap ShadedRows(int w, int h, const std::function<void(int y, std::span<uint32_t> row)>& shade) {
  Bitmap bitmap = Bitmap::ToBeFilled(std::max(1, w), std::max(1, h));
  constexpr int kRows = 8;
  InParallel((bitmap.h + kRows - 1) / kRows, [&](int part) {
    for (int y = part * kRows; y < std::min(bitmap.h, (part + 1) * kRows); ++y)
      shade(y, {&bitmap.At(0, y), size_t(bitmap.w)});
  });
  return bitmap;
}
Bitmap Shaded(int w, int h, const std::function<uint32_t(int x, int y)>& shade) {
  return ShadedRows(w, h, [&](int y, std::span<uint32_t> row) {
    for (int x = 0; x < int(row.size()); ++x) row[size_t(x)] = shade(x, y);
  });
}

CloudRows::CloudRows(Columns columns) : first(int(std::floor(columns.first))), ways(size_t(columns.count)) {
  for (size_t i = 0; i < ways.size(); ++i) {
    const float x = columns[int(i)], cell = std::floor(x);
    begin.resize(size_t(int(cell) - first) + 1, i);
    ways[i] = Soft(0, 1, x - cell);
  }
  begin.push_back(ways.size());
}

Row CloudRows::At(float y) const {
  const int row = int(std::floor(y));
  const float down = Soft(0, 1, y - float(row));
  Row corners(begin.size()), out(ways.size());
  for (size_t i = 0; i < corners.size(); ++i) {
    const int cell = first + int(i);
    corners[i] = Grit(cell, row) * (1 - down) + Grit(cell, row + 1) * down;
  }
  for (size_t cell = 0; cell + 1 < begin.size(); ++cell) {
    const float left = corners[cell], by = corners[cell + 1] - left;
    for (size_t i = begin[cell]; i < begin[cell + 1]; ++i) out[i] = left + by * ways[i];
  }
  return out;
}

// Of a number of whole turns above 0; off by a thousandth at most.
static float SineOf(float turns) {
  const float x = turns - float(int(turns)) - .5f, wave = x * (16 * std::abs(x) - 8);
  return wave * (.775f + .225f * std::abs(wave));
}

WoodRows::WoodRows(Columns columns)
    : bends(columns * (1 / 420.f)),
      twists(columns * (1 / 130.f)),
      fibres(columns * (1 / 46.f)),
      pores(columns * (1 / 20.f) + 40) {}

Row WoodRows::At(float y) const {
  const Row bend = bends.At(y / 70), twist = twists.At(y / 18);
  const Row fibre = fibres.At(y * 1.1f), pore = pores.At(y * .9f + 9);
  const float rings = y / 17 - std::floor(y / 17);
  Row out(bend.size());
  for (size_t i = 0; i < out.size(); ++i) {
    const float ring = .5f + .5f * SineOf(rings + 2.6f * bend[i] + .7f * twist[i]);
    out[i] = std::clamp(.28f + .36f * ring + .34f * fibre[i] - std::max(0.f, pore[i] - .8f) * 1.9f, 0.f, 1.f);
  }
  return out;
}
}
