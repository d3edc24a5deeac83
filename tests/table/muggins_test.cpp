#include "core/rules/MugginsGameBoard.hpp"
#include "engine/input.hpp"
#include "robot/GameRecord.hpp"
#include "tests/table/Table.hpp"

namespace cribbage {
struct MugginsTable : Table {
  Ptr<GameBoard> board;
  const GameRecord record;
  void PlayToPrompt() {
    board = Start(GameMode::Muggins, true);
    player.PlayUntil([&] { return robot.CanReach("OpponentMugNotification/Ways/Mug"); });
  }
  void Enter(int count) {
    robot.WaitFor("MugCountDialogController/Commit");
    for (const char digit : std::to_string(count)) {
      static constexpr const char* names[] = {"Zero", "One", "Two",   "Three", "Four",
                                              "Five", "Six", "Seven", "Eight", "Nine"};
      robot.Press(std::string("MugCountDialogController/Keys/") + names[digit - '0']);
    }
    robot.Press("MugCountDialogController/Commit");
  }
  std::string Moved() {
    const size_t before = record.moves.size();
    robot.WaitUntil([&] { return record.moves.size() > before; }, 40);
    Ptr<Move> move;
    FromText(record.moves[before], move, TaggedForm);
    return std::string(Name(move->type));
  }
};

TEST_F(MugginsTable, TheFirstDecisionCounts) {
  PlayToPrompt();
  const double asked = engine::TheClock().Now();
  EXPECT_EQ(Moved(), "NoMug") << "nobody decided";
  EXPECT_NEAR(engine::TheClock().Now() - asked, 30, 1);

  PlayToPrompt();
  robot.Wait(29.4);
  const auto finger = robot.Find("OpponentMugNotification/Ways/Mug")->Bounds().Center();
  engine::TheInput().Press(finger);
  robot.Wait(1);
  engine::TheInput().Release(finger);
  robot.Wait(40);
  EXPECT_TRUE(robot.CanReach("MugCountDialogController/Commit")) << "the timer has nothing to say any more";
  const int score = board->currentScores[0], counted = board->countMove->points;
  Enter(counted);
  robot.WaitUntil([&] { return robot.Find("NoMugNotification"); }, 3);
  EXPECT_EQ(Moved(), "NoMug") << "he came to the same sum";
  EXPECT_EQ(board->currentScores[0], score);
}

TEST_F(MugginsTable, AskedAgainWhereTheGameWasLeft) {
  PlayToPrompt();
  robot.Press("OpponentMugNotification/Ways/Mug");
  robot.WaitFor("MugCountDialogController/Commit");
  AppController::SetAciveGame({});
  AppController::StartGame(board);
  robot.WaitGone("MugCountDialogController");
  robot.WaitFor("OpponentMugNotification/Ways/Mug");
  robot.Press("OpponentMugNotification/Ways/Mug");
  Enter(29);
  EXPECT_EQ(Moved(), "Mug");
  robot.Wait(1.5);
  EXPECT_TRUE(robot.Find("Mine/Overcount"));
}
}
