#pragma once
#include "core/rules/GameBoard.hpp"

namespace cribbage {
// Players count for themselves, and the other one may take the points they missed.
class MugginsGameBoard : public GameBoard {
 public:
  MugginsGameBoard() = default;
  explicit MugginsGameBoard(const GameConfiguration& config);
  void Fields(Archive& a) override;

  bool IsMugStage() const { return stage == GameStage::MugHand || stage == GameStage::MugCrib; }
  bool PlayerCanMug() const;
  // Claims all that was missed; the table puts the player's own claim in its points.
  Ptr<MugMove> GetMugMove() const;
  Ptr<NoMugMove> GetNoMugMove() const { return New<NoMugMove>(currentPlayer); }
  std::vector<int>& PlayerMugCount();
  void IncrementPlayerMugCount(int seat) { ++PlayerMugCount().at(static_cast<size_t>(seat)); }

  SeatNumbers totalMissedHandPoints, totalMissedCribPoints;
  SeatNumbers totalMuggedHandPoints, totalMuggedCribPoints;

 protected:
  void ApplyMoveInternal(Move& move) override;
  int CountMistakes(int seat) override;
  void CountMoveComplete(CountMove& move) override;
  void FillWhatOlderSavesLack() override;

 private:
  int CountMistakesForHand(const CardCollection& hand);
  void ApplyMugMove(MugMove& move);
  void MugRoundComplete();
};
}
