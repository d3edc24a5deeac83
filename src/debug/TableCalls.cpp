#include "debug/TableCalls.hpp"

#include "app/AppController.hpp"
#include "engine/world.hpp"
#include "table/game/GameContainer.hpp"
#include "table/online/MultiplayerMoveTimerController.hpp"
#include "table/sidebar/Sidebar.hpp"
#include "table/tutorial/TutorialController.hpp"

namespace cribbage {
bool TableCalls::MayPretend(std::string_view call) {
  const bool isOnline = engine::TheWorld().FindFirst<MultiplayerMoveTimerController>();
  if (isOnline) LogError("[{}] not in an online game: the other player would know nothing of it", call);
  return !isOnline;
}
GameBoard* TableCalls::Game(std::string_view call) {
  if (!MayPretend(call)) return nullptr;
  GameBoard* board = AppController::ActiveGame();
  if (!board) LogError("[{}] there is no game", call);
  return board;
}

// A peg that is on its way still goes where it wanted to.
static engine::Routine ShowAgainWhenMoved(Ref<GameContainer> table, Ref<PegBoardController> pegs) {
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
  if (!MayPretend("SetGameOver")) return;
  TutorialController::SetIsFinish(true);
  auto* table = engine::TheWorld().FindFirst<GameContainer>();
  if (table && table->Board())
    table->HandleGameOver();
  else
    LogError("[SetGameOver] there is no game");
}
void TableCalls::Forfeit() {
  if (const Ptr<GameBoard> board = AppController::ActiveGame())
    SidebarController::GiveUp(board);
  else
    LogError("[Forfeit] there is no game");
}
}
