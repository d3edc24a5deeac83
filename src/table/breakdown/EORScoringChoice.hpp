#pragma once
#include "ui/PresentableCanvas.hpp"
#include "ui/WaitForDialogResult.hpp"

// Where the player chooses how much of a count he wants to see.
namespace cribbage {
// Asks once, before the first count.
class EORScoringOptInDialog : public PresentableCanvas {
 public:
  static bool IsShown();  // it was answered
  static void SetIsShown(bool shown);
  static void ResetShow() { SetIsShown(false); }
  static WaitForDialogResult ShowHowToPlayDialogue();  // over at once when it isn't due
  void DetailedScoreButtonPressed() { Answer(true); }
  void CondensedScoreButtonPressed() { Answer(false); }

 private:
  void Created() override;
  void Answer(bool detailed);
  engine::Routine AnimateButtons();
  Ref<Button> detailedButton, condensedButton;
  std::vector<Ref<Machine>> buttonAnimatorArray;
  FIELDS(PresentableCanvas, detailedButton, condensedButton, buttonAnimatorArray)
};

// Ends the walk through the combinations of a count.
class EORScoringSkipButton : public Component {
 public:
  static inline Ref<EORScoringSkipButton> sharedManager;
  static inline engine::Signal<> OnSkipPressed;
  static void SetSkipState();  // a walk begins
  static void SetSkipDisable();
  void SkipScoringAnimationButtonPress();

 private:
  void FirstFrame() override;
};

// On the configuration screen: only counts that the game makes can be explained.
class EORScoringCheckBox : public Component {
 public:
  void ScoringDetailedToogleChanged(bool state);
  void OnDitailedToggleState(bool state);

 private:
  void FirstFrame() override;
  Ref<Toggle> detailedScoretoggle, autoCountToggle;
  FIELDS(Component, detailedScoretoggle, autoCountToggle)
};
}
