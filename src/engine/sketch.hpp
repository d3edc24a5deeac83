#pragma once
#include "engine/easel.hpp"

namespace engine {
// Draws what TheScreen() shows into memory, without a window.
class Sketch {
 public:
  Sketch(int width, int height, const std::array<float, 4>& inset);
  Bitmap Draw();

 private:
  std::unique_ptr<Easel> easel;
  DrawList list;
};
}
