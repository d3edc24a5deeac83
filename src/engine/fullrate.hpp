#pragma once

namespace engine {
// While one of these lives the window shows every frame, whatever the world's `frameRate` says.
class FullRate {
 public:
  FullRate() { ++count; }
  FullRate(const FullRate&) = delete;
  ~FullRate() { --count; }
  static bool IsWanted() { return count > 0; }

 private:
  static inline int count = 0;
};
}
