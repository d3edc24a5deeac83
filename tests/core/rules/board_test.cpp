#include "tests/core/rules/BoardSetup.hpp"

namespace cribbage {
static Ptr<Move> CutOf(GameBoard& board, const char* code) {
  const auto card = board.gameDeck->GetCard(code);
  return New<CutMove>(board.currentPlayer, board.gameDeck->IndexOfCard(card), card);
}

TEST(Board, TheLowestCutDealsAndTheEarlierOneWinsATie) {
  struct {
    const char *first, *second;
    int dealer;
  } cuts[] = {{"5C", "5H", 0}, {"KC", "AH", 1}, {"2D", "3D", 0}};
  for (auto& cut : cuts) {
    auto board = NewBoard();
    board->ApplyMove(CutOf(*board, cut.first));
    EXPECT_EQ(board->stage, GameStage::Initial);
    board->ApplyMove(CutOf(*board, cut.second));
    EXPECT_EQ(board->cribPlayer, cut.dealer) << cut.first << cut.second;
    EXPECT_EQ(board->currentPlayer, cut.dealer);
    EXPECT_EQ(board->stage, GameStage::CardDeal);
    EXPECT_EQ(board->gameDeck->Count(), 50);
  }
}

TEST(Board, ARandomCutNeverTies) {
  for (int i = 0; i < 50; ++i) {
    auto board = NewBoard();
    board->ApplyMove(CutOf(*board, "7S"));
    EXPECT_NE(board->GetRandomCutMove()->card->rank, 7);
  }
}

TEST(Board, DealsSixFaceDownCardsToEachSeat) {
  auto board = NewBoard();
  board->cribPlayer = board->currentPlayer = 0;
  auto deck = Cards("AC,2C,3C,4C,5C,6C,7C,8C,9C,10C,JC,QC,KC");
  const auto deal = board->GetDealMove();
  EXPECT_EQ(deal->Deck->Count(), 40);
  for (auto& hand : deal->DealtCards) {
    EXPECT_EQ(hand->Count(), 6);
    for (auto& card : *hand) EXPECT_EQ(card->currentState, CardState::FaceDown);
  }
  board->ApplyMove(deal);
  EXPECT_EQ(board->currentPlayer, 1);
  EXPECT_EQ(board->stage, GameStage::Discard);
  EXPECT_EQ(board->GetHand(0), deal->DealtCards[0]);
}

TEST(Board, TheDealerIsToCutTheDeckWhenTheCribIsComplete) {
  auto board = BoardInPlay("AC,2C,3C,4C,5C,6C", "AD,2D,3D,4D,5D,6D");
  board->stage = GameStage::Discard;
  for (int seat : {0, 1}) {
    EXPECT_EQ(board->currentPlayer, seat);
    auto& hand = *board->GetHand(seat);
    board->ApplyMove(board->GetDiscardMove(hand.Item(0), hand.Item(1)));
    EXPECT_EQ(hand.Count(), 4);
  }
  EXPECT_EQ(board->cribCards->StringRepresentation(), "AC,2C,AD,2D");
  EXPECT_EQ(board->stage, GameStage::CutDeck);
  EXPECT_EQ(board->currentPlayer, 1);
}

TEST(Board, AJackAsStarterMayEndTheGame) {
  auto board = BoardInPlay("AC,2C,3C,4C", "AD,2D,3D,4D");
  board->stage = GameStage::CutDeck;
  board->currentScores = {0, 119};
  const auto starter = board->GetCutDeckMove(PlayingCard::Create("JS"));
  EXPECT_EQ(starter->reason, "Starter card is a Jack");
  board->ApplyMove(starter);
  EXPECT_EQ(board->currentScores[1], 121);
  EXPECT_EQ(board->stage, GameStage::GameOver);
  EXPECT_EQ(board->GetWinner(), 1);
}

TEST(Pegging, ThirtyOneEndsTheSequenceAndTheNextSeatLeads) {
  auto board = BoardInPlay("KC,AC", "QD,JD");
  Lay(*board, "KC"), Lay(*board, "QD"), Lay(*board, "AC");
  EXPECT_EQ(board->currentPlayer, 1);
  board = BoardInPlay("KC,AC,2C", "QD,JD,3D");
  Lay(*board, "KC"), Lay(*board, "QD");
  board->currentTotal = 30;
  const auto last = Lay(*board, "AC");
  EXPECT_EQ(board->stage, GameStage::NoMoves);
  EXPECT_EQ(board->currentPlayer, 0);
  const auto end = EndSequence(*board);
  EXPECT_EQ(end->points, 0);
  EXPECT_EQ(board->currentPlayer, 1);
  EXPECT_EQ(board->currentTotal, 0);
  EXPECT_EQ(board->stage, GameStage::PlayCards);
}

TEST(Pegging, AGoLeavesTheTurnToWhoeverCanPlayOn) {
  auto board = BoardInPlay("KC,9C,AC,3C", "KD,QD,JD,10D");
  Lay(*board, "KC"), Lay(*board, "KD"), Lay(*board, "9C");
  EXPECT_TRUE(board->GetPossibleMoves(1).empty());
  EXPECT_EQ(board->stage, GameStage::NoMoves);
  EXPECT_EQ(EndSequence(*board)->type, MoveType::Go);
  EXPECT_EQ(board->currentPlayer, 0);
  EXPECT_EQ(board->stage, GameStage::PlayCards);
  Lay(*board, "AC");
  const auto go = EndSequence(*board);
  EXPECT_EQ(go->reason, "Point for go");
  EXPECT_EQ(go->player, 0);
  EXPECT_EQ(go->explanation.at(0)->scoreAction, ScoreAction::Go);
  EXPECT_EQ(board->currentPlayer, 1);
}

TEST(Pegging, TheLastCardScoresAndTheNonDealerCounts) {
  auto board = BoardInPlay("KC", "QD");
  Lay(*board, "KC"), Lay(*board, "QD");
  const auto end = EndSequence(*board);
  EXPECT_EQ(end->reason, "Last card");
  EXPECT_EQ(end->player, 1);
  EXPECT_EQ(board->currentScores[1], 1);
  EXPECT_EQ(board->stage, GameStage::CountCards);
  EXPECT_EQ(board->currentPlayer, 0);
}

TEST(Pegging, ASeatOfCopiesMarksTheHandsOwnCard) {
  auto board = BoardInPlay("KC,QC", "QD,JD");
  board->ApplyMove(New<CardMove>(MoveType::CardPlay, 0, PlayingCard::Create("QC")));
  EXPECT_TRUE(board->GetHand(0)->GetCard("QC")->played);
  EXPECT_TRUE(board->discardPile->LastCard()->played);
}

TEST(Pegging, EverySeatAtGoIsNoEndlessWait) {
  auto board = BoardInPlay("KC", "QD");
  board->playerStates = {PlayerState::Go, PlayerState::Go};
  board->UpdateCurrentPlayer();
  EXPECT_EQ(board->currentPlayer, 0);
  board->currentTotal = 25, board->stage = GameStage::NoMoves;
  EXPECT_EQ(board->GetCardPlayEndMove()->type, MoveType::EndRound);
}

TEST(Counting, AnEnteredCountIsCheckedAndPunished) {
  struct {
    const char* hand;
    int truth, entered, points, adjustment, penalty;
  } counts[] = {
      {"7C,8D,QH,AS", 2, 2, 2, 0, 0}, {"7C,8D,7H,2S", 6, 4, 4, -2, 0}, {"7C,8D,7H,2S", 6, 9, 4, 3, 2},
      {"2C,4D,6H,QS", 0, 5, 0, 5, 2}, {"7C,8D,QH,AS", 2, 6, 0, 4, 2},
  };
  for (auto& count : counts) {
    SCOPED_TRACE(fmt::format("{} entered as {}", count.hand, count.entered));
    auto board = BoardInPlay(count.hand, "2D,4H,6S,KD", "KC");
    board->stage = GameStage::CountCards;
    auto move = board->CountCards(0, false);
    EXPECT_EQ(move->points, count.truth);
    move->Autocount = false, move->points = count.entered;
    board->ApplyMove(move);
    EXPECT_EQ(move->points, count.points);
    EXPECT_EQ(move->PointAdjustment, count.adjustment);
    EXPECT_EQ(move->Penalty, count.penalty);
    EXPECT_EQ(board->totalHandScores[0], count.points);
  }
}

TEST(Counting, HandsThenCribThenTheNextDeal) {
  auto board = BoardInPlay("7C,8D,QH,AS", "2D,4H,6S,KD", "KC");
  board->cribCards = Cards("5C,5D,10H,9S");
  board->stage = GameStage::CountCards;
  const int seats[] = {0, 1, 1};
  for (int seat : seats) {
    EXPECT_EQ(board->currentPlayer, seat);
    board->ApplyMove(board->CountCards(seat, false));
  }
  EXPECT_TRUE(board->countMove->isCrib);
  EXPECT_EQ(board->stage, GameStage::CountDone);
  board->ClearCountMove();
  EXPECT_EQ(board->cribPlayer, 0);
  EXPECT_EQ(board->currentPlayer, 0);
  EXPECT_EQ(board->stage, GameStage::CardDeal);
}
}
