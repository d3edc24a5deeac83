#pragma once
#include <gtest/gtest.h>

#include "engine/world.hpp"

// Runs frames until the condition holds; a game that only waits fails with the list of its waits.
template <class F>
void RunUntil(F condition, double seconds = 60, double step = 1 / 60.0) {
  for (double t = 0; t < seconds; t += step) {
    if (condition()) return;
    engine::TheWorld().Step(step);
  }
  if (!condition()) FAIL() << "still waiting after " << seconds << " s:\n" << engine::TheScheduler().Report();
}
inline void RunFor(double seconds, double step = 1 / 60.0) {
  for (double t = 0; t < seconds - 1e-9; t += step) engine::TheWorld().Step(step);
}
