#pragma once
#include "core/rules/CardCollection.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// Shows what the four cards left in the hand make by themselves.
class DiscardHintScoreObject : public Component {
 public:
  void SetHintScoreData(int score) { scoreText->text = std::to_string(score); }
  void ShowScoreHint();
  void HideScoreHint();
  void SetGolden(bool golden);

 private:
  Ref<Label> scoreText;
  Ref<Object> isGoldenHandhHalo, goldenHandSparks;
  FIELDS(Component, scoreText, isGoldenHandhHalo, goldenHandSparks)
  bool isShown = false;
};

// Shows it to beginners, while they choose what to lay away. Without one at the table its calls do nothing.
class DiscardHintScoreManager : public Component {
 public:
  static void SetPlayerHandCard(const CardCollection& handCards);
  static void HideScoreHint(const CardCollection& handCards);  // unless there are four
  static void HideScoreHint();
  static void SetGoldenHandActive(bool state);
  static bool CheckTestEnabled();

 private:
  void Created() override { sharedManager = this; }
  Ref<DiscardHintScoreObject> discardHintScoreObject;
  FIELDS(Component, discardHintScoreObject)
  static DiscardHintScoreObject* Shown();
  static int MaxLevelForHintScore();
  static inline Ref<DiscardHintScoreManager> sharedManager;
  static inline bool isHintScoreEnabled = false;
};
}
