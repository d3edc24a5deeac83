#pragma once
#include <array>
#include <string_view>

#include "engine/template.hpp"

namespace cribbage {
// How much the picture may cost. What is shown draws the same in all levels so far; they are kept for those that
// will look at them.
struct QualitySettings {
  static constexpr std::array<std::string_view, 3> names{"Low", "Medium", "High"};
  static inline int level = int(names.size()) - 1;
  static inline engine::Vec resolution;  // in pixels; none: the screen's own
};

// Trades beauty for speed, and back, so that the game keeps 25 to 30 pictures a second.
class QualityManager : public engine::Component {
 public:
  float maxFrameRate = 30;
  double minFrameRate = 25;
  int switchThreshold = 10;
  FIELDS(engine::Component, maxFrameRate, minFrameRate, switchThreshold)
  void DecreaseResolution();
  void LogCurrentQuality() const;

 private:
  void Created() override;
  void Frame() override;
  void SetLevel(int level, const char* why);
  int upCounter = 0, downCounter = 0;
  double smoothDelta = 0;
  int minimumWidth = 0, resolutionStepWidth = 0, resolutionStepHeight = 0;
};
}
