#pragma once
#include "core/rules/GameBoard.hpp"

namespace cribbage {
// The classic rules, with hints for the player's next card.
class ClassicGameBoard : public GameBoard {
 public:
  ClassicGameBoard() = default;
  explicit ClassicGameBoard(const GameConfiguration& config);
  // Three cards or more whose ranks follow one another.
  static bool IsSeries(const CardCollection& cards);

 protected:
  Ptr<Hint> GetMoveHint() override;

 private:
  using Moves = SmallList<Ptr<CardMove>>;
  Ptr<Hint> Make15Hint(const Moves& moves) const;
  Ptr<Hint> Make31Hint(const Moves& moves) const;
  Ptr<Hint> MakeSeriesHint(const Moves& moves) const;
  Ptr<Hint> MakePairHint(const Moves& moves) const;
  Ptr<Hint> MakeDefaultHint(const Moves& moves) const;
  Ptr<Hint> HintForTotal(const Moves& moves, int total, Reason reason) const;
};
}
