#pragma once
#include <algorithm>
#include <cmath>
#include <optional>

namespace cribbage {
struct WheelSettings {        // in degrees and seconds
  float speedRotation = 400;  // beyond 450 some spins stop dead
  float throttleSpeed = 600;
  float spinLength = 1;  // whole turns that it takes longer
};

// One spin: the wheel gathers speed, then slows down until it stands exactly where it must.
class WheelTurn {
 public:
  WheelTurn(const WheelSettings& settings, float angle, float stop) : settings(settings), angle(angle), stop(stop) {}

  bool Step(float seconds) {  // false: it has stopped
    if (!target && speed < settings.speedRotation) {
      speed = Approach(speed, settings.speedRotation, seconds * settings.throttleSpeed);
      angle -= speed * seconds;
      return true;
    }
    if (!target) {
      angle -= 360 * std::floor(angle / 360);
      target = stop - 360 - 360 * settings.spinLength;
    }
    const float limit = std::min(settings.speedRotation, std::abs(angle - *target) / settings.spinLength + 2);
    speed = Approach(speed, limit, seconds * speed);
    angle = Approach(angle, *target, speed * seconds);
    return angle != *target;
  }
  float Angle() const { return angle; }

 private:
  static float Approach(float from, float to, float most) {
    return std::abs(to - from) <= most ? to : from + std::copysign(most, to - from);
  }
  const WheelSettings settings;
  float angle, stop, speed = 0;
  std::optional<float> target;
};
}
