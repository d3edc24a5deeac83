#include "app/AppController.hpp"
#include "app/AppGameServices.hpp"
#include "app/SavedGame.hpp"
#include "app/StorageManager.hpp"
#include "base/random.hpp"
#include "core/rules/GameBoard.hpp"
#include "table/game/GameContainer.hpp"
#include "table/game/TableRobot.hpp"
#include "tests/engine/run.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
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

TEST_F(Table, AGameIsPlayedToItsEnd) {
  for (auto [mode, counting] :
       {std::pair{GameMode::Classic, false}, {GameMode::Classic, true}, {GameMode::Shotgun, false}}) {
    SCOPED_TRACE(fmt::format("{} {}", Name(mode), counting));
    const auto board = Start(mode, counting);
    player.PlayUntil([&] { return IsLeft(board); });
    EXPECT_EQ(std::max(board->currentScores[0], board->currentScores[1]), 121);
  }
}

// Whatever moment the game is left at, it goes on from there.
TEST_F(Table, GoesOnWhereItWasLeft) {
  Ptr<GameBoard> board = Start(GameMode::Classic);
  int resumed = 0;
  while (!IsLeft(board)) {
    const double until = engine::TheClock().Now() + Rng().Range(1., 12.);
    player.PlayUntil([&] { return IsLeft(board) || engine::TheClock().Now() > until; });
    if (IsLeft(board) || board->stage == GameStage::GameOver) continue;
    ReadSavedGame();  // what a start after a kill would find
    AppController::ResumeSavedGame();
    board = AppController::ActiveGame();
    ++resumed;
  }
  EXPECT_GT(resumed, 10);
  EXPECT_EQ(std::max(board->currentScores[0], board->currentScores[1]), 121);
}

TEST_F(Table, CardsAreDraggedToTheCribAndBack) {
  Start(GameMode::Classic);
  player.PlayUntil([&] { return robot.CanReach("DiscardDialogController"); });
  robot.Wait(2);
  auto& hand = Container().PlayerhandController();
  ASSERT_EQ(hand.Count(), 6);
  auto& card = *hand.Cards()[1];
  robot.Drag(card.Owner(), robot.Find("DropLocations")->Children()[1]->Bounds().Center());
  robot.Wait(1);
  EXPECT_EQ(hand.Count(), 5);
  robot.Drag(card.Owner(), hand.Owner().Bounds().Center());
  robot.Wait(1);
  EXPECT_EQ(hand.Count(), 6);
}

TEST_F(Table, TheStarterStaysOnTheDeckWhenTheWindowChanges) {
  const auto board = Start(GameMode::Classic);
  player.PlayUntil([&] { return board->stage == GameStage::PlayCards; });
  robot.Wait(2);
  engine::TheScreen().Resize(2400, 1080);
  robot.Wait(.1);
  const auto* starter = Container().controllerForCard(*board->topCard);
  ASSERT_TRUE(starter);
  EXPECT_NEAR(starter->Owner().Bounds().Center().x, robot.Find("DeckImage")->Bounds().Center().x, 12);
}
}
