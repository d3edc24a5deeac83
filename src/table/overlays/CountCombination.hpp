#pragma once
#include "core/rules/Move.hpp"
#include "table/look/CardRow.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// The cards that make a combination, small, and its points.
class CountCombination : public Component {
 public:
  void Show(const ExplanationMove& record);
  void Appear();
  const CardCollection& Cards() const { return *combined; }

 private:
  Ptr<CardCollection> combined;
  Ref<CardRow> cards;
  Ref<Label> points;
  FIELDS(Component, cards, points)
};

// All fifteens, all pairs ... of a count.
class CountGroup : public Component {
 public:
  // Fills a row with the groups of a count, all small enough to fit into it; each combination has yet to Appear().
  static void ShowAll(Object& row, const ScoredMove& count);

 private:
  Ref<Label> caption;
  Ref<Object> combinations;
  FIELDS(Component, caption, combinations)
};
}
