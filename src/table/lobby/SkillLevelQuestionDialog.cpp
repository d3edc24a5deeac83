#include "table/lobby/SkillLevelQuestionDialog.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "app/assets/AssetIds.hpp"
#include "cloud/variables/DifficultyAssetABTestController.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/preferences.hpp"
#include "progression/LeagueManager.hpp"
#include "table/tutorial/TutorialController.hpp"

namespace cribbage {
REGISTER(SkillLevelQuestionDialog)
REGISTER(DifficultyDisplayText)
static constexpr auto shownKey = "SkillLevelQuestionDialog_shownKey";

bool SkillLevelQuestionDialog::IsShown() { return engine::Preferences::Int(shownKey) == 1; }

WaitForDialogResult SkillLevelQuestionDialog::Show() {
  WaitForDialogResult over;
  if (!IsShown() && VariableManager::Bool(ABTestPredefinedVariable::SkillLevelQuestionDialogEnabled))
    return WaitForDialogResult(*LoadView<SkillLevelQuestionDialog>(AssetTypeConfig::GeneralUIView,
                                                                   GeneralUIAssetId::SkillLevelQuestionDialog));
  over.Complete();
  return over;
}
void SkillLevelQuestionDialog::FirstFrame() {
  for (auto& answer : answers)
    answer->clicked = [this, name = answer->Owner().name] {
      AnalyticsManager::FTUE_Skill_Question(eventName, name);
      if (name == "Advanced") TutorialController::EndWithoutGuide();  // he has said so, and isn't asked again
      Dismiss();
    };
}
void SkillLevelQuestionDialog::Dismiss() {
  engine::Preferences::Set(shownKey, 1);
  PresentableCanvas::Dismiss();
}

void DifficultyDisplayText::FirstFrame() {
  const auto* game = AppController::ActiveGame();
  if (AppController::State() != ApplicationState::GameInProgress || !game) return;
  const auto league = LeagueManager::DifficultyToLeagueType(game->configuration.difficulty);
  if (const auto* look = DifficultyAssets::Active().Find(league)) Owner().Get<Label>()->text = look->Name;
}
}
