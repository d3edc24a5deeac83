#include "table/overlays/TableMessages.hpp"

#include "app/SoundManager.hpp"
#include "base/log.hpp"

namespace cribbage {
REGISTER(ScoreNotification)
REGISTER(GoNotification)
REGISTER(InitialCutNotification)
REGISTER(ShotgunInitialCutNotification)
REGISTER(HintNotification)
REGISTER(GameOverNotification)
REGISTER(LoadingNotification)

void ScoreNotification::SetMove(const ScoredMove& move, bool isPlayer) {
  const bool isGo = move.type == MoveType::Go;
  descriptionLabel->text = isGo ? "GO!" : std::string(move.reason);
  scoreIncrementLabel->text = isGo ? "" : fmt::format("+{}", move.points);
  portrait->ShowPlayer(isPlayer);
}
void ScoreNotification::Sample() {
  CardMove move;
  move.points = 3;
  move.reason = "Series of 3";
  SetMove(move, true);
}

void GoNotification::DisplayForPlayer(int playerIndex) {
  Owner().Get<Machine>()->Set(playerIndex == 0 ? "Trig-PlayerGo" : "Trig-OpponentGo");
}

std::string InitialCutNotification::Message() const {
  if (Board->cribPlayer == Board->MyPlayerId()) return "You win the crib!!";
  return Board->configuration.NameForPlayer(Board->cribPlayer) + " won the crib!!";
}
std::string ShotgunInitialCutNotification::Message() const {
  return Board->cribPlayer == Board->configuration.playerToken ? "You win the cut!!" : "Opponent wins the cut!!";
}

void HintNotification::FirstFrame() {
  Show();
  if (hint) messageLabel->text = std::string(hint->reason);
}
void GameOverNotification::FirstFrame() {
  if (!Board) return;
  const bool won = Board->iWon();
  SoundManager::PlaySound(won ? "gameOverWin" : "gameOverLose");
  messageLabel->text = won ? "You Won!" : "Try Again!";
}

void LoadingNotification::Dismiss() { StartRoutine(Leave()); }
engine::Routine LoadingNotification::Leave() {
  LogInfo("Dismiss");
  dismiss.Set();
  co_await engine::Seconds(.25);
  Owner().Destroy();
}

void HintNotification::Sample() {
  hint = New<Hint>(0, nullptr, Reason(std::string("It's usually a bad idea to start with a 5 or 10")));
}
void InitialCutNotification::Sample() {
  Board = GameBoard::BoardWithConfiguration(GameConfiguration(GameMode::Classic));
  Board->cribPlayer = 0;
}
}
