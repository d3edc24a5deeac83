#pragma once
#include <gtest/gtest.h>

#include "engine/world.hpp"

inline std::string TheWaits() { return "still waiting:\n" + engine::TheScheduler().Report(); }

// Runs frames until the condition holds; a game that only waits fails with the list of its waits.
template <class F>
void RunUntil(F condition, double seconds = 60, double step = 1 / 60.0) {
  for (double t = 0; t < seconds; t += step) {
    if (condition()) return;
    engine::TheWorld().Step(step);
  }
  if (!condition()) FAIL() << TheWaits();
}
inline void RunFor(double seconds, double step = 1 / 60.0) {
  for (double t = 0; t < seconds - 1e-9; t += step) engine::TheWorld().Step(step);
}

// For answers that come from a real socket or another thread: frames follow the real clock, or at speed 0 none.
template <class F>
void RunInRealTime(F condition, double speed = 1) {
  using Time = std::chrono::steady_clock;
  const auto start = Time::now();
  for (auto last = start; !condition();) {
    const auto now = Time::now();
    ASSERT_LT(now - start, std::chrono::seconds(60)) << TheWaits();
    engine::TheWorld().Step(std::chrono::duration<double>(now - std::exchange(last, now)).count() * speed);
    std::this_thread::yield();
  }
}
