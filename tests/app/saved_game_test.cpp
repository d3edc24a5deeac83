#include <gtest/gtest.h>

#include "app/AppController.hpp"
#include "app/AppManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/SavedGame.hpp"
#include "app/StorageManager.hpp"
#include "base/log.hpp"
#include "core/ai/CribPlayerRandom.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/preferences.hpp"
#include "start/AppGameServices.hpp"

namespace cribbage {
using engine::Preferences;

static Ptr<GameBoard> BoardAfter(int moves, GameMode mode = GameMode::Classic) {
  auto board = GameBoard::BoardWithConfiguration(GameConfiguration(mode));
  CribPlayerRandom player;
  for (int i = 0; i < moves; ++i) board->ApplyMove(player.GetBestMove(*board));
  return board;
}
static std::string StateOf(const Ptr<GameBoard>& board) { return ToText(board, TaggedForm); }

struct SavedGames : testing::Test {
  StorageManager storage;
  std::vector<std::string> warnings;
  Log::Listener before;
  void SetUp() override {
    AppGameServices::Install();
    storage.Initialize().Forget();
    before = Log::SetListener([this](LogKind, const std::string& line) { warnings.push_back(line); }, LogKind::Warning);
  }
  void TearDown() override { Log::SetListener(before); }
  static void Reload() { NotificationManager::PostNotification(AppController::PlayerChangedNotification); }
};

TEST_F(SavedGames, ComeBackAsTheyWere) {
  EXPECT_FALSE(StorageManager::SavedGame());
  const auto board = BoardAfter(9);
  board->SaveGame();
  EXPECT_EQ(StorageManager::SavedGame(), board.get());
  EXPECT_NE(board->properties.lastSavedDate, "");
  Reload();
  EXPECT_NE(StorageManager::SavedGame(), board.get());
  EXPECT_EQ(StateOf(StorageManager::SavedGame()), StateOf(board));
  EXPECT_TRUE(AppManager::InProgressSavedGame());
  EXPECT_EQ(AppManager::InProgressSavedGameMode(), GameMode::Classic);
}

TEST_F(SavedGames, AnotherPrefixTouchesOnlyItsOwn) {
  const auto board = BoardAfter(5), guided = BoardAfter(3);
  StorageManager::SaveGame(board.get());
  StorageManager::SaveGameWithPrefix(guided.get(), "guided");
  EXPECT_EQ(StorageManager::SavedGame(), board.get());
  EXPECT_EQ(StateOf(StorageManager::TryLoadSaveBoardGameWithPrefix("guided")), StateOf(guided));
  StorageManager::SaveGameWithPrefix(nullptr, "guided");
  EXPECT_FALSE(StorageManager::TryLoadSaveBoardGameWithPrefix("guided"));
  EXPECT_TRUE(StorageManager::SavedGame());
}

TEST_F(SavedGames, AnEndedGameIsNotKept) {
  const auto board = BoardAfter(5);
  StorageManager::SaveGame(board.get());
  board->stage = GameStage::Ended;
  EXPECT_FALSE(AppManager::SavedGame());
  StorageManager::SaveGame(board.get());
  Reload();
  EXPECT_FALSE(StorageManager::SavedGame());
  EXPECT_EQ(AppManager::InProgressSavedGameMode(), GameMode::None);
}

TEST_F(SavedGames, ADamagedOneIsNoneWithOneLine) {
  StorageManager::SaveGame(BoardAfter(9).get());
  const std::string sound = Preferences::Text("localSavedGame");
  auto withoutCard = BoardAfter(9);
  withoutCard->playerHands.at(0) = {};
  for (auto& damaged : {std::string("%%"), sound.substr(0, sound.size() / 2 / 4 * 4), EncodeSavedGame(withoutCard)}) {
    Preferences::Set("localSavedGame", damaged);
    warnings.clear();
    Reload();
    EXPECT_FALSE(StorageManager::SavedGame());
    EXPECT_EQ(warnings.size(), 1u) << damaged.substr(0, 20);
    EXPECT_EQ(Preferences::Text("localSavedGame"), damaged);  // until the next game is saved
  }
}
}
