#pragma once
#include "app/GameNotificationMove.hpp"
#include "app/records/ActionProgressData.hpp"

namespace cribbage {
// Counts towards a goal by what it hears of the game.
class ActionProgression : public Counted {
 public:
  static Ptr<ActionProgression> Create(const ActionProgressData& data);  // null for an unknown action
  virtual void CheckProgress(const GameNotificationMove& shown) = 0;

  int Progress() const { return data.progress; }
  int Goal() const { return data.goal; }
  bool IsFinished() const { return Progress() == Goal(); }
  float PercentByValue(float value) const { return float(Progress()) * value / float(Goal()); }
  void SetNewProgress(int value) { data.progress = std::min(value, data.goal); }
  void ExtraFinish() { data.progress = data.goal; }
  std::string GetSavedData() const;
  std::string GetSerializedDataForDebug() const;

  std::string description;  // with colour tags: "Win <color=orange>3</color> games"
  bool lockProgress = false;

 protected:
  ActionProgressData data;
};
}
