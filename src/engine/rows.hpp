#pragma once
#include <functional>
#include <span>

#include "engine/bitmap.hpp"

// Pictures computed row by row. What belongs to a column is computed once, so that a pixel costs a few sums.
namespace engine {
using Row = std::vector<float>;

// Where the pixels of a row stand.
struct Columns {
  int count = 0;
  float first = 0, step = 1;
  float operator[](int i) const { return first + step * float(i); }
  Columns operator*(float k) const { return {count, first * k, step * k}; }
  Columns operator+(float by) const { return {count, first + by, step}; }
};

// Soft noise between 0 and 1, a cell a unit.
class CloudRows {
 public:
  explicit CloudRows(Columns columns);
  Row At(float y) const;

 private:
  int first;                  // cell
  std::vector<size_t> begin;  // the first column of each cell, then the end
  Row ways;                   // of each column to the next cell
};

// Straight grain along x: 0 dark to 1 light.
class WoodRows {
 public:
  explicit WoodRows(Columns columns);
  Row At(float y) const;

 private:
  CloudRows bends, twists, fibres, pores;
};

// On all cores.
Bitmap ShadedRows(int w, int h, const std::function<void(int y, std::span<uint32_t> row)>& shade);
}
