#include "base/random.hpp"
#include "core/rules/GameBoard.hpp"
#include "core/rules/Points.hpp"
#include "tools/bench.hpp"

namespace tools {
using namespace cribbage;

// Keeps the four cards that count most and lays the first card it may: quick, so that the rules' own work shows.
static Ptr<cribbage::Move> QuickDiscard(const GameBoard& board) {
  const auto& hand = *board.GetHand(board.currentPlayer);
  const int count = hand.Count();
  CardSum all;
  for (auto& card : hand) all = all + SumOf(*card);
  int best = -1;
  std::pair<int, int> thrown;
  for (int first = 0; first < count; ++first)
    for (int second = first + 1; second < count; ++second)
      if (const int points = PointsOfFour(all - SumOf(*hand.Item(first)) - SumOf(*hand.Item(second))); points > best)
        best = points, thrown = {first, second};
  return board.GetDiscardMove(hand.Item(thrown.first), hand.Item(thrown.second));
}

static Ptr<cribbage::Move> QuickMove(GameBoard& board) {
  switch (board.stage) {
    case GameStage::Initial: return board.GetRandomCutMove();
    case GameStage::CardDeal: return board.GetDealMove();
    case GameStage::Discard: return QuickDiscard(board);
    case GameStage::CutDeck: return board.GetCutDeckMove();
    case GameStage::PlayCards: return board.GetPossibleMoves().front();
    case GameStage::NoMoves: return board.GetCardPlayEndMove();
    default: return board.CountCards(board.currentPlayer, false);
  }
}

static void PlayQuickGame() {
  const auto board = GameBoard::BoardWithConfiguration(GameConfiguration(GameMode::Classic));
  while (board->stage != GameStage::GameOver)
    if (board->stage == GameStage::CountDone)
      board->ClearCountMove();
    else
      board->ApplyMove(QuickMove(*board));
}

void BenchRules() {
  Rng().Seed(1);
  constexpr int games = 1000;
  Print("a classic game, 1000 times", Median(9, [] {
          for (int game = 0; game < games; ++game) PlayQuickGame();
        }));
}
}
