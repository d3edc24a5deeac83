#pragma once
#include "core/rules/CountMove.hpp"
#include "table/look/CardRow.hpp"
#include "table/overlays/NotificationController.hpp"

namespace cribbage {
// What a hand or crib was worth, with every combination beside its cards, and how well the player counted.
class CountDisplayNotification : public Component {
 public:
  Ptr<CountMove> move;  // set before its first frame

 private:
  void Created() override;
  void FirstFrame() override;
  void ShowVerdict();
  void ShowCombinations();
  engine::Routine AddUp();
  void Sample() override;
  Ref<Label> messageLabel, totalLabel, verdictLabel;
  Ref<Object> combinations;
  Trigger perfect{"Trig-PerfectCount"}, over{"Trig-Overcount"}, under{"Trig-Undercount"}, dismiss{"Trig-Dismiss"};
  FIELDS(Component, messageLabel, totalLabel, verdictLabel, combinations, perfect, over, under, dismiss)
};

// All fifteens, all pairs ... of a count.
class CountGroup : public Component {
 public:
  void Show(const std::string& name, const std::vector<Ptr<ExplanationMove>>& records);

 private:
  Ref<Label> caption;
  Ref<Object> combinations;
  FIELDS(Component, caption, combinations)
};

// The cards that make a combination, small, and its points.
class CountCombination : public Component {
 public:
  void Show(const ExplanationMove& record);
  int Points() const { return worth; }

 private:
  int worth = 0;
  Ref<CardRow> cards;
  Ref<Label> points;
  FIELDS(Component, cards, points)
};
}
