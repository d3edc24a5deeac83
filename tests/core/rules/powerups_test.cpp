#include "core/rules/CountingUtilities.hpp"
#include "tests/core/rules/BoardSetup.hpp"

namespace cribbage {
TEST(Undo, TakesBackTheLastCardAndEverythingAfterIt) {
  auto board = BoardInPlay("4C,9C,KC", "4D,10D,QD");
  const auto before = ToText(*board->playerHands[0]);
  const auto laid = Lay(*board, "4C");
  EXPECT_TRUE(board->canUndo);
  Lay(*board, "4D");
  EXPECT_EQ(board->currentScores[1], 2);
  const auto undo = board->GetUndoMove();
  board->ApplyMove(undo);
  EXPECT_EQ(undo->moves.size(), 2u);
  EXPECT_EQ(undo->moves.back(), laid.get());
  EXPECT_EQ(ToText(*board->playerHands[0]), before);
  EXPECT_FALSE(board->HasPlayedCards(1));
  EXPECT_EQ(board->currentScores, SeatNumbers({0, 0}));
  EXPECT_EQ(board->totalPlayScores, SeatNumbers({0, 0}));
  EXPECT_EQ(board->currentTotal, 0);
  EXPECT_EQ(board->discardPile->Count(), 0);
  EXPECT_EQ(board->currentPlayer, 0);
  EXPECT_EQ(board->stage, GameStage::PlayCards);
  EXPECT_FALSE(board->canUndo);
}

// The opponent had said go; my card ended the sequence, and the opponent led the next one.
TEST(Undo, BringsBackTheEndedSequenceAndItsGo) {
  auto board = BoardInPlay("KC,AC,3C", "KD,QD,9D");
  Lay(*board, "KC"), Lay(*board, "KD");
  board->currentTotal = 27, board->currentPlayer = 1, board->stage = GameStage::NoMoves;
  EndSequence(*board);
  ASSERT_EQ(board->playerStates[1], PlayerState::Go);
  Lay(*board, "3C");
  ASSERT_EQ(board->stage, GameStage::PlayCards);
  board->ApplyMove(board->GetMoveForCard(board->GetHand(0)->GetCard("AC")));
  EXPECT_EQ(EndSequence(*board)->points, 0);
  Lay(*board, "QD");
  board->ApplyMove(board->GetUndoMove());
  EXPECT_EQ(board->playerStates[1], PlayerState::Go);
  EXPECT_EQ(board->currentTotal, 30);
  EXPECT_EQ(board->discardPile->StringRepresentation(), "KC,KD,3C");
  EXPECT_EQ(board->currentPlayer, 0);
}

TEST(Undo, RestoresTheScoreThatTheWinningCardCapped) {
  auto board = BoardInPlay("4C,9C,KC", "4D,10D,QD");
  Lay(*board, "4C");
  board->currentScores[1] = 120, board->totalPlayScores[1] = 30;
  Lay(*board, "4D");
  ASSERT_EQ(board->stage, GameStage::GameOver);
  board->ApplyMove(board->GetUndoMove());
  EXPECT_EQ(board->currentScores[1], 120);
  EXPECT_EQ(board->totalPlayScores[1], 30);
  EXPECT_EQ(board->stage, GameStage::PlayCards);
}

TEST(PointDoubler, ScoresTheRoundASecondTime) {
  auto board = BoardInPlay("KC", "QD");
  const auto scored = [](int player, int points) {
    auto move = New<CountMove>(player);
    move->points = points;
    return move;
  };
  board->playMoves = {scored(0, 5), scored(1, 2)};
  board->countMoves = {scored(0, 8), scored(1, 10)};
  board->stage = GameStage::CountDone;
  const auto twice = board->GetDoubleMove();
  EXPECT_EQ(twice->explanation.at(0)->scoreAction, ScoreAction::PointDoubler);
  board->ApplyMove(twice);
  EXPECT_EQ(board->currentScores[0], 13);
  EXPECT_EQ(board->properties.doublesUsed, 1);
  EXPECT_EQ(board->stage, GameStage::CountDone);
}

TEST(GoldenHand, TheIntroductionGivesTheHandOf29) {
  struct {
    GameMode mode;
    const char *mine, *theirs, *golden;
    int left;
  } intros[] = {
      {GameMode::Classic, "10S,KD,4C,7H,9C,QS", "7C,8C,KC,10D,4H,AH", "JH,5S,5C,5D,2C,8D", 40},
      {GameMode::Shotgun, "10S,KD,4C,7H", "7C,8C,KC,10D", "JH,5S,5C,5D", 44},
  };
  for (auto& intro : intros) {
    SCOPED_TRACE(Name(intro.mode));
    auto board = NewBoard(intro.mode);
    const auto deal = board->GetGoldenHandFirstDeal();
    EXPECT_EQ(deal->Deck->Count(), intro.left);
    board->ApplyMove(deal);
    EXPECT_EQ(board->cribPlayer, 0);
    const char* hands[] = {intro.mine, intro.theirs};
    for (int seat : {0, 1}) {
      const auto wanted = Cards(hands[seat]);
      EXPECT_EQ(board->GetHand(seat)->Count(), wanted->Count());
      for (auto& card : *wanted) EXPECT_TRUE(board->GetHand(seat)->Contains(*card)) << card->Identifier();
    }
    board->currentPlayer = 0;
    board->ApplyMove(board->GetGoldenHandDeal());
    EXPECT_EQ(board->GetHand(0)->StringRepresentation(), intro.golden);
    for (auto& card : *board->GetHand(0)) EXPECT_TRUE(card->isGolden);
    EXPECT_TRUE(board->IsPlayerHandGolden());
    EXPECT_EQ(board->GetCutDeckMove()->card->Identifier(), "5H");
  }
}

TEST(GoldenHand, IsWorthSixteenOrMore) {
  for (int i = 0; i < 20; ++i) {
    auto board = NewBoard();
    board->cribPlayer = 1, board->currentPlayer = 1;
    board->ApplyMove(board->GetDealMove());
    const auto before = board->GetHand(0);
    const auto golden = board->GetGoldenHandDeal();
    board->ApplyMove(golden);
    EXPECT_EQ(golden->prevHand, before);
    EXPECT_EQ(board->GetHand(0)->Count(), 6);
    EXPECT_EQ(board->gameDeck->Count(), 39);
    EXPECT_GE(CountingUtilities::CountHand(nullptr, *board->GetHand(0), golden->topCard, false), 16);
  }
}

// Four cards that fit no starter of this kind: the search must end, with the best that can be had.
TEST(GoldenHand, EndsWhereNoHandIsGoodEnough) {
  auto board = BoardInPlay("KC,QC,9C,8C", "KD,QD,9D,8D", "2H");
  board->gameDeck = Cards("KH,QH,9H,8H,KS,QS");
  const auto golden = board->GetGoldenHandPlay();
  board->ApplyMove(golden);
  EXPECT_EQ(board->GetHand(0)->Count(), 4);
  EXPECT_EQ(board->gameDeck->Count(), 6);
  EXPECT_EQ(CountingUtilities::CountHand(nullptr, *board->GetHand(0), board->topCard, false), 6);
}
}
