/*
 * Adapts GameBoard through overrides: the steps after a finished deal and a finished count, and
 * the preset golden hands. Each preset lists four card codes, matching the size of a hand.
 */
#pragma once
#include "core/rules/GameBoard.hpp"

namespace cribbage {
// A short game from 90 points: hands of four, no crib.
class ShotgunGameBoard : public GameBoard {
 public:
  ShotgunGameBoard() = default;
  explicit ShotgunGameBoard(const GameConfiguration& config);
  const char* GoldenHandPlayerFirstDeal() const override { return "10S,KD,4C,7H"; }
  const char* GoldenHandOpponentFirstDeal() const override { return "7C,8C,KC,10D"; }
  const char* GoldenHandFTUEDealCards() const override { return "JH,5S,5C,5D"; }

 protected:
  void DealMoveCompleted(DealMove& move) override;
  void CountMoveComplete(CountMove& move) override;
};
}
