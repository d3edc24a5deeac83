#pragma once
#include "engine/easel.hpp"

namespace engine {
struct Device;

// Draws what TheScreen() shows into memory, without a window and small, but with as many units as on that device.
class Sketch {
 public:
  Sketch();
  void Use(const Device& device);
  void UseScreen();  // its own size
  Bitmap Draw();
  std::vector<DrawCommand> Commands();  // equal ones draw the same

 private:
  std::unique_ptr<Easel> easel;
  DrawList list;
};
Bitmap Photograph();  // the screen as it is now
}
