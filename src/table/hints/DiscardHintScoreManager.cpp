#include "table/hints/DiscardHintScoreManager.hpp"

#include "app/AppController.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "engine/tween.hpp"
#include "progression/LevelManager.hpp"
#include "table/tutorial/TutorialController.hpp"

namespace cribbage {
REGISTER(DiscardHintScoreObject)
REGISTER(DiscardHintScoreManager)

void DiscardHintScoreObject::ShowScoreHint() {
  if (!TutorialController::IsFinish() || std::exchange(isShown, true)) return;
  Owner().Get<Machine>()->Play("ShowHint");
}
void DiscardHintScoreObject::HideScoreHint() {
  if (std::exchange(isShown, false)) Owner().Get<Machine>()->Play("HideHint");
}
void DiscardHintScoreObject::SetGolden(bool golden) {
  engine::Fade(*isGoldenHandhHalo, golden, .5);
  goldenHandSparks->SetActive(golden);
}

int DiscardHintScoreManager::MaxLevelForHintScore() {
  using Variable = ABTestPredefinedVariable;
  return PlayFabManager::GetFlag("tutorialSkipped")
             ? VariableManager::GetVariable(Variable::DiscardHandScoringMaxLevel, 0)
             : VariableManager::GetVariable(Variable::DiscardHandScoringMaxLevelCompleteTutorial, 1);
}
bool DiscardHintScoreManager::CheckTestEnabled() {
  const int highest = MaxLevelForHintScore();
  return isHintScoreEnabled =
             (highest != 0 && LevelManager::level() <= highest) || highest == -1 || AppController::NeedShowTutorial();
}
DiscardHintScoreObject* DiscardHintScoreManager::Shown() {
  return sharedManager && isHintScoreEnabled ? sharedManager->discardHintScoreObject.Get() : nullptr;
}

void DiscardHintScoreManager::SetPlayerHandCard(const CardCollection& handCards) {
  CheckTestEnabled();
  auto* hint = Shown();
  if (!hint) return;
  if (handCards.Count() != 4) return hint->HideScoreHint();
  hint->SetHintScoreData(CountingUtilities::CountCardsFor4Hand(handCards));
  hint->ShowScoreHint();
}
void DiscardHintScoreManager::HideScoreHint(const CardCollection& handCards) {
  if (handCards.Count() != 4) HideScoreHint();
}
void DiscardHintScoreManager::HideScoreHint() {
  if (auto* hint = Shown()) hint->HideScoreHint();
}
void DiscardHintScoreManager::SetGoldenHandActive(bool state) {
  if (auto* hint = Shown()) hint->SetGolden(state);
}
}
