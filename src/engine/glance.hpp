#pragma once
#include <string>
#include <vector>

#include "engine/layoutcheck.hpp"
#include "engine/living.hpp"
#include "engine/place.hpp"

namespace engine {
class Sketch;

struct Oddity {
  Ref<Object> object;
  std::string what, measures;  // what is the same on every screen, and the figures of this one
};

// What a player couldn't read, reach or make sense of in the picture that is shown now, below `root`.
std::vector<Oddity> Glance(Sketch& sketch, const Object& root, const Device& device);
}
