#include <gtest/gtest.h>

#include "cloud/variables/VariableManager.hpp"
#include "core/rules/CountMove.hpp"
#include "core/rules/Moves.hpp"
#include "engine/robot.hpp"
#include "engine/template.hpp"
#include "table/emoji/EmojiReactionController.hpp"
#include "table/emoji/EmojiTriggers.hpp"
#include "table/sidebar/Sidebar.hpp"

namespace cribbage {
static std::string fired;

struct EmojiTriggers : testing::Test {
  Ptr<GameBoard> board = GameBoard::BoardWithConfiguration(GameConfiguration(GameMode::Classic));
  std::unique_ptr<EmojiTrigger> Trigger(const char* type, const char* extra = "") {
    fired.clear();
    return EmojiTrigger::Create({.Type = type, .Extra = extra}, [](bool byPlayer, bool needsDelay) {
      fired += byPlayer ? "me" : "they";
      fired += needsDelay ? " later " : " ";
    });
  }
  void Play(EmojiTrigger& trigger, int seat, int points, ScoreAction action = ScoreAction::None) {
    ScoredMove move(MoveType::CardPlay, seat);
    move.previousScore = board->currentScores.at(size_t(seat));
    if (points) move.Award(points, action, "test");
    trigger.OnMove(*board, move);
    board->currentScores.at(size_t(seat)) += points;
  }
  void Count(EmojiTrigger& trigger, int seat, int points, bool isCrib) {
    CountMove move(seat);
    move.points = points;
    move.isCrib = isCrib;
    trigger.OnMove(*board, move);
  }
};

TEST_F(EmojiTriggers, OfPointsFireOnceTheyAreReached) {
  auto once = Trigger("earnmovepoints", "Play:5");
  Play(*once, 0, 3), Play(*once, 0, 3);
  EXPECT_EQ(fired, "");
  Play(*once, 1, 6);
  EXPECT_EQ(fired, "they ");
  auto round = Trigger("EarnRoundPoints", "None:10");
  Play(*round, 0, 4), Count(*round, 0, 4, false), Count(*round, 0, 4, true), Play(*round, 0, 9);
  EXPECT_EQ(fired, "me later ");
  round->OnRoundEnded();
  Count(*round, 0, 12, false);
  EXPECT_EQ(fired, "me later me ");
}

TEST_F(EmojiTriggers, OfEventsKnowThem) {
  auto pair = Trigger("ScoreAction", "Play:pair");
  Play(*pair, 0, 2, ScoreAction::Pair), Play(*pair, 0, 2, ScoreAction::Fifteen);
  EXPECT_EQ(fired, "me ");
  auto overtake = Trigger("Overtake");
  board->currentScores = {10, 12};
  Play(*overtake, 0, 2);
  EXPECT_EQ(fired, "");
  Play(*overtake, 0, 1);
  EXPECT_EQ(fired, "me ");
  auto trap = Trigger("Trap789");
  for (auto [cards, word] : {std::pair{"8H,7C,9D", "they "},
                             {"7H,8C,6D", "they "},
                             {"7H,9C,8D", ""},
                             {"7H,8C,5D", ""},
                             {"7H,7C,7D", ""},
                             {"7H,8C", ""}}) {
    fired.clear();
    board->discardPile->SetCardCollectionFromString(cards);
    Play(*trap, 1, 0);
    EXPECT_EQ(fired, word) << cards;
  }
}

TEST_F(EmojiTriggers, ThatMakeNoSenseAreDropped) {
  for (auto [type, extra] : {std::pair{"Nonsense", ""},
                             {"EarnMovePoints", "Play"},
                             {"EarnMovePoints", "Play:x"},
                             {"ScoreAction", "Play:None"},
                             {"ScoreAction", "a:b:c"}})
    EXPECT_FALSE(Trigger(type, extra)) << type << " " << extra;
}

TEST(EmojiReactions, StopAtTheSwitchInTheMenu) {
  const Json on = true;
  VariableManager::remoteValue = [&](const std::string& key) { return key == "OpponentWidgetEnabled" ? &on : nullptr; };
  engine::Robot robot;
  engine::Open("OpponentWidget");
  engine::Open<Sidebar>("SidebarInGame");
  robot.Wait(1);
  robot.WaitFor("EmojiToggle");
  EXPECT_TRUE(EmojiReactionController::IsEmojiReactionEnabled());
  robot.Press("EmojiToggle");
  EXPECT_FALSE(EmojiReactionController::IsEmojiReactionEnabled());
}
}
