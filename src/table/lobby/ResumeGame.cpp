#include "table/lobby/ResumeGame.hpp"

#include "app/AppManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "core/rules/GameBoard.hpp"
#include "table/look/Rivals.hpp"

namespace cribbage {
REGISTER(ResumeGameMenuButton)
REGISTER(ResumeGameMenuCard)

void ResumeGameMenuButton::Created() {
  const auto* game = AppManager::InProgressSavedGame() ? AppManager::SavedGame() : nullptr;
  if (!game) return Owner().SetActive(false);
  board->mine = game->GetCurrentScoreForPlayer(0), board->mineBack = game->GetPreviousScoreForPlayer(0);
  board->theirs = game->GetCurrentScoreForPlayer(1), board->theirsBack = game->GetPreviousScoreForPlayer(1);
  them->art.name = RivalOf(game);
  gameModeLabel->text = std::string(Name(game->configuration.gameMode));
  playerScoreLabel->text = FormatText("You: {0}", {game->GetCurrentScoreForPlayer(0)});
  opponentScoreLabel->text = FormatText("Opp: {0}", {game->GetCurrentScoreForPlayer(1)});
}

void ResumeGameMenuCard::FirstFrame() {
  const auto* game = AppManager::SavedGame();
  if (!game) return Owner().SetActive(false);
  leagueIcon->SetupLeague(LeagueManager::DifficultyToLeagueType(game->configuration.difficulty));
  scoreLabel->text =
      FormatText("Opponent: {0}\nPlayer: {1}", {game->GetCurrentScoreForPlayer(1), game->GetCurrentScoreForPlayer(0)});
}
}
