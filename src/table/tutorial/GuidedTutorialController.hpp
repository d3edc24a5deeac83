#pragma once
#include "core/rules/Enums.hpp"
#include "table/tutorial/GuidedHUDStateController.hpp"
#include "table/tutorial/GuidedTutorialData.hpp"
#include "table/tutorial/GuidedTutorialSteps.hpp"
#include "table/tutorial/TutorialPieces.hpp"

namespace cribbage {
class GameController;

// Leads through the first round of the first game, one step after the other, and remembers at the beginning of a
// lesson where to go on after a restart.
class GuidedTutorialController : public Component {
 public:
  using Handler = std::function<void()>;
  static int& TutorialOpponentStep();  // how many of its given cards the opponent has played

  void SetupController(GameController& table, bool hasFace);
  void PlayNextHint(int step, Handler hintFinished, std::unique_ptr<GuidedTutorialStepBase> tutorialStep = {});
  void FinishCurrentStep();
  void SkipTutorial();
  void End();  // whatever it shows and whoever waits for it
  void HideHint();
  void HideGuidedHUD(bool isFinish);
  void ShowHighLightObject(bool state);
  bool CheckForHighlighObject(std::string_view id, int& order) const;
  bool ShowsStep(int step) const { return hint && currentStep == step; }
  bool IsReading() const;  // a hint is shown that ends with a tap
  static void ResetGuidedTutorialData();

  GameController& Table() const { return *gameController; }
  Object& HandPanel() const { return *hintObjectPanel; }

 private:
  struct GuidedTutorialSaveStrategy {
    GameStage _gameStage;
    int _guidedStepIndex;
    bool _isDisabled = false;
  };
  void Destroyed() override { LeaveStep(); }
  void LeaveStep();
  void ShowHintBox(const GuidedHintData& hint);
  void LoadCheckPoint();
  void SaveCheckPoint();
  void ForfeitGameToMenu();

  Ref<GuidedHUDStateController> guidedObjectStateController;
  Ref<Object> hintObjectPanel;
  FIELDS(Component, guidedObjectStateController, hintObjectPanel)
  Ref<GameController> gameController;
  Ref<GuidedHintObject> currentActiveHint;
  std::unique_ptr<GuidedTutorialStepBase> guidedTutorialStep;
  Handler hintFinished;
  const GuidedHintData* hint = nullptr;
  std::vector<GuidedTutorialSaveStrategy> _saveStrategies;
  int currentStep = -1;
  bool hasFace = true;
};
}
