#pragma once
#include "app/NotificationManager.hpp"
#include "app/records/ActionProgressData.hpp"

namespace cribbage {
// Counts towards a goal by what it hears of the game.
class ActionProgression : public Counted {
 public:
  explicit ActionProgression(ActionProgressData data) : _progressData(std::move(data)) {}
  std::string description;  // with colour tags: "Win <color=orange>3</color> games"
  bool lockProgress = false;

  int Progress() const { return _progressData.progress; }
  int Goal() const { return _progressData.goal; }
  bool IsFinished() const { return Progress() == Goal(); }

 protected:
  ActionProgressData _progressData;
};
}
