#pragma once
#include "ui/PresentableCanvas.hpp"
#include "ui/WaitForDialogResult.hpp"

namespace cribbage {
// Asks new players once how well they play.
class SkillLevelQuestionDialog : public PresentableCanvas {
 public:
  static WaitForDialogResult Show();  // over at once when there is nothing to ask
  static bool IsShown();

  std::vector<Ref<Button>> answers;
  std::string eventName = "FTUE_skill_question";
  FIELDS(PresentableCanvas, answers, eventName)
  void Dismiss() override;

 protected:
  void FirstFrame() override;
};

// The league of the running game.
class DifficultyDisplayText : public Component {
  void FirstFrame() override;
};
}
