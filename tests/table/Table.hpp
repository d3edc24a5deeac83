#pragma once
#include "app/AppController.hpp"
#include "app/StorageManager.hpp"
#include "base/random.hpp"
#include "core/rules/GameBoard.hpp"
#include "robot/TableRobot.hpp"
#include "start/AppGameServices.hpp"
#include "table/game/GameContainer.hpp"
#include "tests/engine/run.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
// A table at which games can be played.
struct Table : testing::Test {
  engine::Robot robot;
  TableRobot player{robot};
  StorageManager storage;
  void SetUp() override {
    storage.Initialize().Forget();
    AppGameServices::Install();
    (new AppController)->Initialize().Forget();
    (new PopupManager)->Initialize().Forget();
    Rng().Seed(7);
  }
  static Ptr<GameBoard> Start(GameMode mode, bool counting = false) {
    GameConfiguration configuration(mode);
    configuration.countCards = counting;
    auto board = GameBoard::BoardWithConfiguration(configuration);
    AppController::StartGame(board);
    return board;
  }
  static GameContainer& Container() {
    for (auto* root : engine::TheWorld().Roots())
      if (auto* found = root->GetInChildren<GameContainer>()) return *found;
    throw std::runtime_error("no table");
  }
  static bool IsLeft(const Ptr<GameBoard>& board) { return AppController::ActiveGame() != board.get(); }
};
}
