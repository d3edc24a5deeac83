#include "table/online/MoveOwed.hpp"

#include <gtest/gtest.h>

#include "base/random.hpp"
#include "core/ai/CribPlayerRandom.hpp"

namespace cribbage {
// Whoever acts, and however often he is asked: a seat owes each decision once.
TEST(MoveOwed, IsAskedOfEachSeatOnce) {
  Rng().Seed(4);
  const auto board =
      GameBoard::BoardWithConfiguration(GameConfiguration::DefaultForMultiplayer(GameMode::Multiplayer, true));
  const auto random = New<CribPlayerRandom>();
  constexpr int kMaster = 0;
  using enum MoveType;
  for (int moves = 0; !board->IsGameOver(); ++moves) {
    ASSERT_LT(moves, 2000);
    EXPECT_TRUE(IsMoveOwed(*board, Forfeit, 1, kMaster));
    if (board->stage == GameStage::CountCards || board->stage == GameStage::CountCrib) {
      EXPECT_FALSE(IsAnyMoveOwed(*board, 0, kMaster) || IsAnyMoveOwed(*board, 1, kMaster));
      board->ApplyMove(board->CountCards(board->currentPlayer, false));
      continue;
    }
    if (board->stage == GameStage::CountDone && board->IsNetworkRoundComplete()) {
      board->ClearCountMove();
      board->ResetRoundCompletion();
      continue;
    }
    // In stages where both act, now one is quicker and now the other.
    int seat = moves % 3 ? 1 : 0;
    if (!IsAnyMoveOwed(*board, seat, kMaster)) seat = 1 - seat;
    ASSERT_TRUE(IsAnyMoveOwed(*board, seat, kMaster)) << Name(board->stage);
    random->PlayerIdOverride = seat;
    const auto move = random->GetBestMove(*board);
    if (IsDecision(move->type)) move->player = seat;
    const auto stage = board->stage;
    board->ApplyMove(move);
    if (stage == board->stage && stage != GameStage::PlayCards) {
      EXPECT_FALSE(IsMoveOwed(*board, move->type, seat, kMaster)) << Name(stage);
    }
  }
  EXPECT_FALSE(IsMoveOwed(*board, Forfeit, 1, kMaster)) << "a finished game can't be given up";
}
}
