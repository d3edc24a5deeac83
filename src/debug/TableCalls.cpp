/*
 * Debug actions on the running game, which is looked up anew on each call, so nothing is kept here
 * between calls. Game and SetGameOver pass the offline check first and throw std::runtime_error
 * when they can't go on, while Forfeit needs only a game. ShowScores returns quietly when the
 * table, its board or the pegs are absent.
 */
#include "debug/TableCalls.hpp"

#include "app/AppController.hpp"
#include "engine/world.hpp"
#include "table/game/GameContainer.hpp"
#include "table/online/MultiplayerMoveTimerController.hpp"
#include "table/sidebar/Sidebar.hpp"
#include "table/tutorial/TutorialController.hpp"

namespace cribbage {
// Online is recognised by a move timer controller being in the world, not by asking the game
// itself.
void TableCalls::MustBeOffline() {
  if (engine::TheWorld().FindFirst<MultiplayerMoveTimerController>())
    throw std::runtime_error("not in an online game: the other player would know nothing of it");
}
static GameBoard& RunningGame() {
  if (GameBoard* board = AppController::ActiveGame()) return *board;
  throw std::runtime_error("there is no game");
}
GameBoard& TableCalls::Game() {
  MustBeOffline();
  return RunningGame();
}

// A peg that is on its way still goes where it wanted to.
static engine::Routine ShowAgainWhenMoved(Ref<GameContainer> table, Ref<PegBoardController> pegs) {
  // The wait also ends when the table is destroyed in the middle of a move, so the Ref has to be
  // tested again before the pegs are touched.
  co_await engine::Until([table] { return !table || !table->IsApplyingMove(); });
  if (table && table->Board()) pegs->RefreshBoard();
}
void TableCalls::ShowScores() {
  auto* table = engine::TheWorld().FindFirst<GameContainer>();
  auto* pegs = engine::TheWorld().FindFirst<PegBoardController>();
  if (!table || !table->Board() || !pegs) return;
  pegs->RefreshBoard();
  if (table->IsApplyingMove()) table->StartRoutine(ShowAgainWhenMoved(table, pegs));
}

void TableCalls::SetGameOver() {
  MustBeOffline();
  TutorialController::SetIsFinish(true);
  auto* table = engine::TheWorld().FindFirst<GameContainer>();
  if (!table || !table->Board()) throw std::runtime_error("there is no table with a game");
  table->EndGameNow();
}
// Takes RunningGame rather than Game, because giving up is allowed online as well.
void TableCalls::Forfeit() { SidebarController::GiveUp(&RunningGame()); }
}
