#include "core/rules/MugginsGameBoard.hpp"
#include "tests/core/rules/BoardSetup.hpp"

namespace cribbage {
TEST(ClassicHint, NamesTheNextCardAndWhy) {
  struct {
    const char *name, *pile, *hand, *card, *reason;
  } hints[] = {
      {"fifteen", "7D", "8C,2C,KC", "8C", "Earn 2 Points for reaching 15"},
      {"thirty-one", "KD,QD,2D", "9H,9C,AC", "9H", "Earn 2 Points for reaching 31"},
      {"series", "2D,4D", "KC,3C", "3C", "Series of 3"},
      {"pair, no series", "4D,5D", "KC,5C", "5C", "Earn 2 Points for a Pair"},
      {"third of a kind", "2D,2H", "KC,2C", "2C", "Earn 6 Points for Three of a Kind"},
      {"fourth of a kind", "3D,3H,3S", "4C,3C", "3C", "Earn 12 Points for Four of a Kind"},
      {"a careful lead", "", "5C,10C,4C", "4C", "It's usually a bad idea to start with a 5 or 10"},
      {"nothing special", "9D", "AC,3C", "3C", ""},
      {"the last card", "KD", "4C", "4C", "Time to Play your last card"},
  };
  for (auto& wanted : hints) {
    SCOPED_TRACE(wanted.name);
    auto board = BoardInPlay(wanted.hand, "6H,7H,8H,9H");
    board->discardPile = Cards(wanted.pile);
    for (auto& card : *board->discardPile) board->currentTotal += card->Value();
    board->ApplyMove(board->GetRoundCompleteMove(0));  // any move brings the hint up to date
    const auto hint = board->properties.hint;
    ASSERT_TRUE(hint);
    EXPECT_EQ(Cast<CardMove>(hint->move)->card->Identifier(), wanted.card);
    EXPECT_EQ(hint->reason.View(), wanted.reason);
  }
}

TEST(ClassicHint, IsForBeginnersOnTheirTurnOnly) {
  const auto hintAfter = [](auto change) {
    auto board = BoardInPlay("5C,10C,4C", "6H,7H,8H");
    change(*board);
    board->ApplyMove(board->GetRoundCompleteMove(0));
    return bool(board->properties.hint);
  };
  EXPECT_TRUE(hintAfter([](GameBoard&) {}));
  EXPECT_FALSE(hintAfter([](GameBoard& board) { board.configuration.difficulty = 2; }));
  EXPECT_FALSE(hintAfter([](GameBoard& board) { board.configuration.gameMode = GameMode::Multiplayer; }));
  EXPECT_FALSE(hintAfter([](GameBoard& board) { board.currentPlayer = 1; }));
  EXPECT_FALSE(hintAfter([](GameBoard& board) { board.stage = GameStage::NoMoves; }));
}

namespace {
// Overlooks the first combination that is worth this much.
class Overlooks : public ICribPlayer {
 public:
  explicit Overlooks(int points) : points(points) {}
  std::string playerType() const override { return "Overlooks"; }
  int DifficultyLevel() const override { return 1; }
  Ptr<Move> GetBestMove(GameBoard&) override { return {}; }
  int GetMistake(int asked, int current) override { return current == 0 && asked == points ? points : 0; }

 private:
  int points;
};

// The seat has counted, and the other one may mug.
Ptr<MugginsGameBoard> MugginsAfterCount(int seat, const char* hand, int entered = -1) {
  auto board = Cast<MugginsGameBoard>(seat == 0 ? BoardInPlay(hand, "2D,4H,6S,KD", "KC", GameMode::Muggins)
                                                : BoardInPlay("2D,4H,6S,KD", hand, "KC", GameMode::Muggins));
  board->computerPlayer = New<Overlooks>(6);
  board->stage = GameStage::CountCards;
  board->cribPlayer = 1 - seat;
  board->currentPlayer = seat;
  auto count = board->CountCards(seat, false);
  if (entered >= 0) count->Autocount = false, count->points = entered;
  board->ApplyMove(count);
  return board;
}
}

TEST(Muggins, AClaimTakesWhatTheComputerMissed) {
  struct {
    int claim, points, overCount, missedByMug, mugs;
  } claims[] = {{12, 6, 0, 0, 1}, {11, 5, 0, 1, 1}, {14, 0, 2, 0, 0}, {6, 0, 0, 0, 0}, {4, 0, 0, 0, 0}};
  for (auto& wanted : claims) {
    SCOPED_TRACE(wanted.claim);
    auto board = MugginsAfterCount(1, "7C,8D,9H,7S");  // worth 12, counted as 6
    ASSERT_EQ(board->countMove->points, 6);
    EXPECT_EQ(board->stage, GameStage::MugHand);
    EXPECT_TRUE(board->PlayerCanMug());
    auto mug = board->GetMugMove();
    mug->points = wanted.claim;
    board->ApplyMove(mug);
    EXPECT_EQ(mug->points, wanted.points);
    EXPECT_EQ(mug->MugOverCount, wanted.overCount);
    EXPECT_EQ(mug->MissedPoints(), wanted.missedByMug);
    EXPECT_EQ(board->PlayerMugCount()[0], wanted.mugs);
    EXPECT_EQ(board->currentScores[0], wanted.points);
    EXPECT_EQ(board->totalMuggedHandPoints[0], wanted.points);
    EXPECT_EQ(board->stage, GameStage::CountCards);
    EXPECT_EQ(board->currentPlayer, 0);
  }
}

TEST(Muggins, TheComputerTakesWhatThePlayerMissed) {
  auto board = MugginsAfterCount(0, "7C,8D,9H,7S", 8);
  EXPECT_FALSE(board->PlayerCanMug());
  EXPECT_EQ(board->totalMissedHandPoints[0], 4);
  board->ApplyMove(board->GetMugMove());
  EXPECT_EQ(board->currentScores[0], 8);
  EXPECT_EQ(board->currentScores[1], 4);
}

TEST(Muggins, WhoClaimsTooMuchPaysTwoOfTheMissedPoints) {
  struct {
    int entered, points, penalty;
  } cases[] = {{12, 0, 0}, {11, 0, -1}, {10, 0, -2}, {7, 3, -2}};
  for (auto& wanted : cases) {
    SCOPED_TRACE(wanted.entered);
    auto board = MugginsAfterCount(0, "7C,8D,9H,7S", wanted.entered);
    auto mug = board->GetMugMove();
    mug->points = 20;
    board->ApplyMove(mug);
    EXPECT_EQ(mug->points, wanted.points);
    EXPECT_EQ(mug->Penalty, wanted.penalty);
    EXPECT_TRUE(mug->IsOverCount());
  }
}

TEST(Muggins, EveryCountIsFollowedByAMugTurn) {
  auto board = MugginsAfterCount(0, "7C,8D,9H,7S");
  board->cribCards = Cards("5C,5D,10H,9S");
  const std::pair<GameStage, int> turns[] = {{GameStage::MugHand, 1}, {GameStage::CountCards, 1},
                                             {GameStage::MugHand, 0}, {GameStage::CountCrib, 1},
                                             {GameStage::MugCrib, 0}, {GameStage::CountDone, 0}};
  for (auto& [stage, seat] : turns) {
    ASSERT_EQ(Name(board->stage), Name(stage));
    ASSERT_EQ(board->currentPlayer, seat);
    if (board->IsMugStage())
      board->ApplyMove(board->GetNoMugMove());
    else if (stage != GameStage::CountDone)
      board->ApplyMove(board->CountCards(seat, false));
  }
}

TEST(Shotgun, StartsAtNinetyAndHasNoCrib) {
  auto board = NewBoard(GameMode::Shotgun);
  EXPECT_EQ(board->currentScores, SeatNumbers({90, 90}));
  EXPECT_EQ(board->previousScores, SeatNumbers({89, 89}));
  board->cribPlayer = board->currentPlayer = 0;
  board->ApplyMove(board->GetDealMove());
  EXPECT_EQ(board->GetHand(0)->Count(), 4);
  EXPECT_EQ(board->stage, GameStage::CutDeck);
  board->stage = GameStage::CountCards;
  for (int seat : {1, 0}) {
    EXPECT_EQ(board->currentPlayer, seat);
    board->ApplyMove(board->CountCards(seat, false));
  }
  EXPECT_EQ(board->stage, GameStage::CountDone);
  EXPECT_EQ(board->currentPlayer, 1);
}

TEST(Modes, WithoutABoardHaveNone) {
  for (auto mode : {GameMode::ThreePlayer, GameMode::BlackHole, GameMode::None}) EXPECT_FALSE(NewBoard(mode));
}
}
