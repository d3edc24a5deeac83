#include "core/rules/FirstGameBoard.hpp"

#include "base/random.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "core/rules/GameServices.hpp"
#include "tests/core/rules/BoardSetup.hpp"

namespace cribbage {
namespace {
// The answers of the game around the rules, as a test wants them.
class Lesson : public GameServices {
 public:
  Lesson() : before(SetServices(this)) {}
  ~Lesson() override { SetServices(before); }
  int TutorialGame29HandRound() override { return dealOf29; }
  bool TutorialGoldenHandDealEnabled() override { return goldenHands; }
  bool LocalFlag(std::string_view name) override { return flags[std::string(name)]; }
  void SetLocalFlag(std::string_view name, bool value) override { flags[std::string(name)] = value; }
  void LogCompletedFirstDiscard() override { events += "discard "; }
  void LogCompletedFirstRound() override { events += "round "; }
  void LogCompletedFirstGame(const GameBoard&) override { events += "game "; }
  void Post(const GameBoard&, std::string_view name, Saved&) override { events += name; }
  GamePayout Payout(int) override { return {.loss = 10, .win = 100, .forfeit = 1}; }

  int dealOf29 = 0;
  bool goldenHands = false;
  std::map<std::string, bool> flags;
  std::string events;

 private:
  GameServices* before;
};

Ptr<FirstGameBoard> FirstGame(int difficulty = 0) {
  GameConfiguration configuration(GameMode::Classic);
  configuration.difficulty = difficulty;
  return New<FirstGameBoard>(configuration);
}
// Deals, and brings the board to the next deal.
std::string NextHands(GameBoard& board) {
  board.ApplyMove(board.GetDealMove());
  const auto hand = board.GetHand(0)->StringRepresentation();
  const auto starter = board.GetCutDeckMove()->card->Identifier();
  board.stage = GameStage::CardDeal;
  return hand + "," + starter;
}
}

TEST(FirstGame, StartsWithTheFirstPreparedDeal) {
  Lesson lesson;
  auto board = FirstGame();
  EXPECT_EQ(board->stage, GameStage::CardDeal);
  EXPECT_EQ(board->currentScores, SeatNumbers({90, 60}));
  board->SetExperienced(false);
  EXPECT_EQ(board->currentScores, SeatNumbers({75, 75}));
  EXPECT_EQ(board->previousScores, SeatNumbers({74, 74}));
  const auto deal = board->GetDealMove();
  EXPECT_EQ(deal->DealtCards[0]->StringRepresentation(), "8D,9H,10H,8H,KD,QC");
  EXPECT_EQ(deal->DealtCards[1]->StringRepresentation(), FirstGameBoard::guidedOpponentCard);
  EXPECT_EQ(deal->Deck->Count(), 39);
  for (auto& hand : deal->DealtCards)
    for (auto& card : *hand) EXPECT_FALSE(deal->Deck->Contains(*card));
  board->ApplyMove(deal);
  EXPECT_EQ(board->GetCutDeckMove()->card->Identifier(), "9D");
}

TEST(FirstGame, FollowsItsScript) {
  Lesson lesson;
  auto board = FirstGame(3);
  board->SetExperienced(false);
  NextHands(*board);
  EXPECT_EQ(NextHands(*board), "8H,8S,8C,7C,2H,QC,AC");
  EXPECT_EQ(NextHands(*board), "8H,7H,8S,7S,KH,10D,7C");
  // The fourth deal helps only a player who is behind.
  EXPECT_FALSE(board->ShouldShowCustomHand());
  NextHands(*board);
  board->currentScores = {60, 72};
  EXPECT_EQ(NextHands(*board), "5H,6D,7S,8C,AD,3D,7H");
}

TEST(FirstGame, AnExperiencedPlayerGetsARandomSecondDeal) {
  Lesson lesson;
  auto board = FirstGame();
  board->SetExperienced(true);
  EXPECT_EQ(board->currentScores, SeatNumbers({74, 80}));
  NextHands(*board);
  EXPECT_FALSE(board->ShouldShowCustomHand());
  NextHands(*board);
  EXPECT_EQ(NextHands(*board), "8H,7H,8S,7S,KH,10D,7C");
}

TEST(FirstGame, TheHandOf29ComesWhereItIsAskedFor) {
  Lesson lesson;
  lesson.dealOf29 = 2;
  auto board = FirstGame();
  NextHands(*board);
  EXPECT_EQ(NextHands(*board), "5H,5S,5C,JD,6D,8D,5D");
  EXPECT_EQ(NextHands(*board), "8H,8S,8C,7C,2H,QC,AC");
  for (int deal : {-1, 0, 1, 10, 1000000}) {
    lesson.dealOf29 = deal;
    EXPECT_EQ(FirstGame()->FixedHandCardList().size(), 8u) << deal;
  }
}

TEST(FirstGame, GoesOnAlikeAfterItWasSaved) {
  for (const bool experienced : {false, true}) {
    Lesson lesson;
    lesson.dealOf29 = 3;
    auto board = FirstGame();
    board->SetExperienced(experienced);
    for (int deal = 1; deal <= 3; ++deal) {
      Ptr<GameBoard> read;
      ASSERT_TRUE(FromText(ToText(*board, TaggedForm), read, TaggedForm).empty());
      Rng().Seed(7);
      const auto hands = NextHands(*board);
      Rng().Seed(7);
      EXPECT_EQ(NextHands(*read), hands) << deal;
    }
  }
}

TEST(FirstGame, GoldenHandsFollowTheScriptWhenTheyAreOn) {
  Lesson lesson;
  lesson.goldenHands = true;
  auto board = FirstGame();
  for (int deal = 1; deal <= 3; ++deal) NextHands(*board);
  for (int deal = 4; deal <= 8; ++deal) {
    board->ApplyMove(board->GetDealMove());
    EXPECT_GE(CountingUtilities::CountHand(nullptr, *board->GetHand(0), board->properties.fixedTopCard, false), 16);
    EXPECT_EQ(board->gameDeck->Count(), 39);
    board->stage = GameStage::CardDeal;
  }
}

TEST(FirstGame, ReportsItsMilestonesOnceAndNoMoves) {
  Lesson lesson;
  auto board = FirstGame();
  for (int round = 0; round < 2; ++round) {
    board->ApplyMove(board->GetDealMove());
    for (int seat : {0, 1})
      board->ApplyMove(New<DiscardMove>(seat, board->GetHand(seat)->Item(4), board->GetHand(seat)->Item(5)));
    board->stage = GameStage::CountCrib;
    board->ApplyMove(board->CountCards(board->cribPlayer, false));
    board->ClearCountMove();
  }
  board->ApplyMove(board->GetForfeitMove(1));
  EXPECT_EQ(lesson.events, "discard round game ");
}

TEST(FirstGame, MayEarnNothing) {
  Lesson lesson;
  for (const bool ignored : {false, true}) {
    lesson.flags["IgnoreTutorialReward"] = ignored;
    auto board = FirstGame();
    board->ApplyMove(board->GetForfeitMove(1));
    board->EndGame();
    EXPECT_EQ(board->Statistics()->totalXp(), ignored ? 0 : 100);
  }
}
}
