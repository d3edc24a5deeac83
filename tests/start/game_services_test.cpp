#include "app/TestFlightUtility.hpp"
#include "start/AppGameServices.hpp"

#include <gtest/gtest.h>

#include "app/AppManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "core/ai/CribPlayerRandom.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/preferences.hpp"
#include "progression/LevelManager.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
// A whole game tells the rest of the application what happened.
TEST(GameServices, AGameReachesStatisticsExperienceAndTheBus) {
  AppGameServices::Install();
  struct Goals : engine::Living {
    int moves = 0, boards = 0, score = 0;
  } goals;
  NotificationManager::AddObserver(&goals, Notifications::PLAYER_MOVE_NOTIFICATION,
                                   [&](const Notification& n) { goals.moves += n.Data<ScoredMove>() != nullptr; });
  NotificationManager::AddObserver(&goals, Notifications::PLAYER_MOVE_BOARD_NOTIFICATION,
                                   [&](const Notification& n) { goals.boards += n.Data<GameBoard>() != nullptr; });
  NotificationManager::AddObserver(&goals, Notifications::PLAYER_MOVE_SCORE_NOTIFICATION,
                                   [&](const Notification& n) { goals.score = *n.Data<int>(); });

  auto board = GameBoard::BoardWithConfiguration(GameConfiguration(GameMode::Classic));
  for (CribPlayerRandom player; board->stage != GameStage::GameOver;) {
    board->ApplyMove(player.GetBestMove(*board));
    if (board->stage == GameStage::CountDone) board->ClearCountMove();
  }
  board->EndGame();

  EXPECT_GT(goals.moves, 10);
  EXPECT_EQ(goals.moves, goals.boards);
  EXPECT_GE(goals.score, board->GetCurrentScoreForPlayer(0));
  EXPECT_EQ(StatisticsManager::TotalGameCount(), 1);
  EXPECT_EQ(StatisticsManager::GetCompletedGameCount(GameMode::Classic), 1);
  EXPECT_EQ(StatisticsManager::CurrentWinStreak(), board->iWon() ? 1 : 0);
  EXPECT_EQ(StatisticsManager::CurrentLoseStreak(), board->iWon() ? 0 : 1);
  EXPECT_TRUE(LevelManager::level() > 1 || LevelManager::awardedXP() > 0);
  EXPECT_EQ(AppManager::SavedGame(), board.get());
  EXPECT_FALSE(AppManager::InProgressSavedGame());
}

TEST(GameServices, TestersSetTheScores) {
  AppGameServices::Install();
  TestFlightUtility::SetIsTestFlightBuildOverride(true);
  engine::Preferences::Set("Classic:override", 1);
  engine::Preferences::Set("Classic:p1", 115);
  engine::Preferences::Set("Classic:p1p", 110);
  engine::Preferences::Set("Classic:p2", 5000);
  const auto board = GameBoard::BoardWithConfiguration(GameConfiguration(GameMode::Classic));
  Services().OverrideScores(*board);
  EXPECT_EQ(board->GetCurrentScoreForPlayer(0), 115);
  EXPECT_EQ(board->GetPreviousScoreForPlayer(0), 110);
  EXPECT_EQ(board->GetCurrentScoreForPlayer(1), 121);
}
}
