#include "table/lobby/LevelSlider.hpp"

#include "app/utils/TextFormat.hpp"
#include "engine/time.hpp"
#include "progression/LevelManager.hpp"

namespace cribbage {
REGISTER(LevelSlider)

void LevelSlider::SetSliderData(const GameOverStatistics& statistics) {
  currentLevel = std::max<int64_t>(1, statistics.previousLevel);
  threshold = double(std::max<int64_t>(1, LevelManager::ThresholdForLevel(int(currentLevel))));
  currentXP = double(statistics.previousXP);
  UpdateXP();
}
void LevelSlider::UpdateXP() {
  levelLabel->text = std::to_string(currentLevel);
  levelProgressBar->value = float(std::clamp(currentXP / threshold, 0., 1.));
  totalPointsLabel->text = FormatText("{0}/{1}", {std::llround(currentXP), std::llround(threshold)});
}

void LevelSlider::AddPoints(int64_t points, double duration, Update updateHandler) {
  StartRoutine(AnimateSlider(double(points), duration, std::move(updateHandler)));
}

engine::Routine LevelSlider::AnimateSlider(double points, double duration, Update updateHandler) {
  co_await engine::Until([this] { return !isAdding; });
  isAdding = true;
  double remaining = points;
  while (remaining > 0) {
    const double done = 1 - remaining / points, part = std::clamp(threshold - currentXP, 0., remaining);
    if (part > 0)
      co_await CountUp(part, duration * part / points,
                       [=](double added) { updateHandler(float(std::min(1., done + added / points))); });
    remaining -= part;
    // The real level already holds the game's experience: the bar never shows more.
    const bool isFull = remaining > 0 || currentXP >= threshold;
    if (!isFull || currentLevel >= LevelManager::level()) {
      updateHandler(1);
      break;
    }
    const auto seen = std::make_shared<bool>(false);
    onLevelUp([seen] { *seen = true; });
    co_await engine::Until([seen] { return *seen; });
    currentXP = 0;
    threshold = double(std::max<int64_t>(1, LevelManager::ThresholdForLevel(int(++currentLevel))));
    UpdateXP();
  }
  isAdding = false;
  onAddPointsFinished();
}

engine::Routine LevelSlider::CountUp(double points, double seconds, std::function<void(double)> update) {
  const double from = currentXP;
  for (double t = 0; t < seconds;) {
    co_await engine::NextFrame();
    t += engine::TheClock().Delta();
    const double added = points * std::min(1., t / seconds);
    currentXP = from + added;
    UpdateXP();
    update(added);
  }
}
}
