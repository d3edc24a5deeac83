#pragma once
#include "base/random.hpp"
#include "core/rules/MugginsGameBoard.hpp"

namespace cribbage {
// Forgets a combination now and then, as a weak computer player does.
class ForgetfulPlayer : public ICribPlayer {
 public:
  std::string playerType() const override { return "Forgetful"; }
  int DifficultyLevel() const override { return 1; }
  Ptr<Move> GetBestMove(GameBoard&) override { return {}; }
  int GetMistake(int points, int current) override { return current == 0 && Rng().Range(0, 4) == 0 ? points : 0; }
};

// Plays any move that the table would offer now, power-ups and wrong counts included.
class RandomDriver {
 public:
  // The next move, or null at the round summary, which ends without one.
  static Ptr<Move> NextMove(GameBoard& board) {
    if (OneIn(2000)) return board.GetForfeitMove(Rng().Range(0, 2));
    if (auto powerup = Powerup(board)) return powerup;
    switch (board.stage) {
      case GameStage::Initial: return board.GetRandomCutMove();
      case GameStage::CardDeal: return board.GetDealMove();
      case GameStage::Discard: return Discard(board);
      case GameStage::CutDeck:
        return OneIn(2) ? board.GetCutDeckMove() : board.GetCutDeckMove(Rng().Range(0, board.gameDeck->Count()));
      case GameStage::PlayCards: return AnyOf(board.GetPossibleMoves());
      case GameStage::NoMoves: return board.GetCardPlayEndMove();
      case GameStage::CountCards:
      case GameStage::CountCrib: return Count(board);
      case GameStage::MugHand:
      case GameStage::MugCrib: return Mug(dynamic_cast<MugginsGameBoard&>(board));
      case GameStage::CountDone:
      case GameStage::Mug:
      case GameStage::GameOver:
      case GameStage::Ended: return {};
    }
    return {};
  }

 private:
  static bool OneIn(int chances) { return Rng().Range(0, chances) == 0; }
  template <class L>
  static typename L::value_type AnyOf(const L& list) {
    return list.at(static_cast<size_t>(Rng().Range(0, static_cast<int>(list.size()))));
  }

  static Ptr<Move> Powerup(GameBoard& board) {
    if (board.stage == GameStage::CountDone && OneIn(3)) return board.GetDoubleMove();
    if (!board.IsMyTurn()) return {};
    const bool hasPlayed = board.HasPlayedCards(board.currentPlayer);
    if (board.stage == GameStage::Discard && OneIn(8)) return board.GetGoldenHandDeal();
    if (board.stage == GameStage::PlayCards) {
      if (hasPlayed && board.canUndo && OneIn(3)) return board.GetUndoMove();
      if (!hasPlayed && !board.IsPlayerHandGolden() && OneIn(8)) return board.GetGoldenHandPlay();
    }
    return {};
  }
  static Ptr<Move> Discard(GameBoard& board) {
    auto& hand = *board.GetHand(board.currentPlayer);
    if (hand.Count() < 2) throw std::out_of_range("no two cards to discard");
    const int first = Rng().Range(0, hand.Count()), second = (first + Rng().Range(1, hand.Count())) % hand.Count();
    return board.GetDiscardMove(hand.Item(first), hand.Item(second));
  }
  static Ptr<Move> Count(GameBoard& board) {
    auto count = board.CountCards(board.currentPlayer, false);
    if (board.configuration.countCards && board.IsMyTurn()) {
      count->Autocount = false;
      count->points = std::max(0, count->points + Rng().Range(-4, 5));
    }
    return count;
  }
  static Ptr<Move> Mug(MugginsGameBoard& board) {
    if (OneIn(2)) return board.GetNoMugMove();
    auto mug = board.GetMugMove();
    if (board.IsMyTurn()) mug->points = Rng().Range(0, 30);
    return mug;
  }
};
}
