#pragma once
#include <vector>

#include "engine/widgets.hpp"

namespace engine {
class Sketch;

// The letters of one label as they stand on the screen, and how much of them is seen there.
struct Writing {
  Ref<Label> label;
  Box box{};         // around the letters, in units of the screen
  float clear = 1;   // how much of them would stand out if nothing lay above
  float seen = 1;    // how much does
  float hidden = 0;  // how many parts of the text, each some letters wide, are covered
};

// Draws the picture with and without these texts and compares.
std::vector<Writing> Read(Sketch& sketch, const std::vector<Label*>& labels);
}
