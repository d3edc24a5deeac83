#pragma once
#include "core/rules/CountMove.hpp"
#include "table/overlays/NotificationController.hpp"

namespace cribbage {
// What a hand or crib was worth, with every combination beside its cards, and how well the player counted.
class CountDisplayNotification : public Component {
 public:
  Ptr<CountMove> move;  // set before its first frame

 private:
  void FirstFrame() override;
  void ShowVerdict();
  void ShowCombinations();
  void Sample() override;
  Ref<Label> messageLabel, verdictLabel;
  Ref<Object> verdict, combinations;
  FIELDS(Component, messageLabel, verdictLabel, verdict, combinations)
};

// One combination: its cards, small, and its points.
class CountCombination : public Component {
 public:
  void Show(const ExplanationMove& record);

 private:
  Ref<Object> cards;
  Ref<Label> points, name;
  FIELDS(Component, cards, points, name)
};
}
