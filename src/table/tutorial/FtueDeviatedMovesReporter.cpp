#include "table/tutorial/FtueDeviatedMovesReporter.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/Notifications.hpp"
#include "opponents/AILevelSelector.hpp"

namespace cribbage {
static std::unique_ptr<FtueDeviatedMovesReporter> current;

void FtueDeviatedMovesReporter::StartTracking(const GameBoard& board) {
  current = std::make_unique<FtueDeviatedMovesReporter>(board);
}

FtueDeviatedMovesReporter::FtueDeviatedMovesReporter(const GameBoard& board) : boardId(board.properties.id) {
  NotificationManager::AddObserver(this, GameNotificationMove::MoveShown, &FtueDeviatedMovesReporter::OnMove);
  NotificationManager::AddObserver(this, Notifications::GameEnded, [this](const Notification& notification) {
    const auto* ended = notification.Data<GameBoard>();
    if (ended && ended->properties.id == boardId) AnalyticsManager::Log_FTUEDeviatedMoves(_deviatedMoves);
    current = nullptr;
  });
}

void FtueDeviatedMovesReporter::OnMove(const Notification& notification) {
  const auto* shown = notification.Data<GameNotificationMove>();
  if (!shown || !shown->move || !shown->gameBoard) return;
  const Ptr<GameBoard> board = shown->gameBoard;
  if (board->properties.id != boardId) return void(current = nullptr);  // the first game was left
  HandleMove(*board, shown->move);
  if (!board->IsMyTurn() || (board->stage != GameStage::Discard && board->stage != GameStage::PlayCards)) return;
  if (!_bestAi) _bestAi = AILevelSelector::SharedInstance().GetPlayerWithMaxAILevel(GameMode::Classic);
  const auto best = _bestAi->GetBestMove(*board);
  _hintedDiscard = Cast<DiscardMove>(best);
  _hintedPlayCard = Cast<CardMove>(best);
}

void FtueDeviatedMovesReporter::HandleMove(const GameBoard& board, const Ptr<Move>& move) {
  if (!board.IsMyMove(*move)) return;
  if (move->type == MoveType::Discard) HandleDiscard(*Cast<DiscardMove>(move));
  if (move->type == MoveType::CardPlay) HandlePlay(*Cast<CardMove>(move));
}
void FtueDeviatedMovesReporter::HandleDiscard(const DiscardMove& move) {
  const auto ranks = [](const DiscardMove& discard) {
    return std::minmax({discard.firstCard->rank, discard.secondCard->rank});
  };
  if (!_hintedDiscard || ranks(*_hintedDiscard) == ranks(move)) return;
  const auto pair = [](const DiscardMove& discard) {
    return discard.firstCard->Identifier() + "," + discard.secondCard->Identifier();
  };
  LogInfo("Deviated move detected. Hinted discard: {}, Actual move: {}", pair(*_hintedDiscard), pair(move));
  ++_deviatedMoves;
}
void FtueDeviatedMovesReporter::HandlePlay(const CardMove& move) {
  if (!_hintedPlayCard || !_hintedPlayCard->card) return LogInfo("_hintedPlayCard?.Card is null");
  if (_hintedPlayCard->card->rank == move.card->rank) return;
  LogInfo("Deviated move detected. Hinted card: {}, Actual move: {}", _hintedPlayCard->card->Identifier(),
          move.card->Identifier());
  ++_deviatedMoves;
}
}
