#pragma once
#include "core/rules/GameOverStatistics.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// The level with its bar of experience, as it was before the game, and how it grows.
class LevelSlider : public Component {
 public:
  using Update = std::function<void(float done)>;  // 0 to 1
  Ref<Label> levelLabel, totalPointsLabel;
  Ref<engine::Slider> levelProgressBar;
  FIELDS(Component, levelLabel, totalPointsLabel, levelProgressBar)
  std::function<void(std::function<void()> goOn)> onLevelUp;
  std::function<void()> onAddPointsFinished;

  void SetSliderData(const GameOverStatistics& statistics);
  void AddPoints(int64_t points, double duration, Update updateHandler);  // after those that are being added

 private:
  engine::Routine AnimateSlider(double points, double duration, Update updateHandler);
  engine::Routine CountUp(double points, double seconds, std::function<void(double)> update);
  void UpdateXP();
  double threshold = 1, currentXP = 0;
  int64_t currentLevel = 1;
  bool isAdding = false;
};
}
