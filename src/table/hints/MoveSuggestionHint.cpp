#include "table/hints/MoveSuggestionHint.hpp"

#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/time.hpp"
#include "progression/LevelManager.hpp"

namespace cribbage {
int MoveSuggestionHint::MoveSuggestionMaxLevel() {
  using Variable = ABTestPredefinedVariable;
  if (!PlayFabManager::IsLoggedIn()) return 0;
  return VariableManager::GetVariable(PlayFabManager::GetFlag("tutorialSkipped")
                                          ? Variable::GameMoveSuggestionMaxLevel
                                          : Variable::GameMoveSuggestionMaxLevelCompleteTutorial,
                                      0);
}
bool MoveSuggestionHint::ShowSuggestionHelp(const GameBoard& board) const {
  if (isDisableHint || board.stage != GameStage::PlayCards || board.currentPlayer != board.configuration.playerToken)
    return false;
  const int highest = MoveSuggestionMaxLevel();
  return highest == -1 || (highest != 0 && LevelManager::level() <= highest);
}

// The more experienced, the longer he may think.
static double PatienceAt(int level) {
  constexpr double kSeconds[] = {3, 3, 4, 5};
  return level >= 1 && level <= 4 ? kSeconds[level - 1] : 6;
}
bool MoveSuggestionHint::ShowSuggestionHelpByTime() const {
  return !isDisableHint && engine::TheClock().Now() - userInputEnabledTimeStamp > PatienceAt(LevelManager::level());
}
void MoveSuggestionHint::ResetUserInputEnabledTimeStamp() { userInputEnabledTimeStamp = engine::TheClock().Now(); }
}
