#pragma once
#include "core/rules/GameBoard.hpp"

namespace cribbage {
// The classic rules, with hints for the player's next card.
class ClassicGameBoard : public GameBoard {
 public:
  ClassicGameBoard() = default;
  explicit ClassicGameBoard(const GameConfiguration& config);

 protected:
  Ptr<Hint> GetMoveHint() override;

 private:
  Ptr<Hint> Make15Hint(const PlayableList& cards) const;
  Ptr<Hint> Make31Hint(const PlayableList& cards) const;
  Ptr<Hint> MakeSeriesHint(const PlayableList& cards) const;
  Ptr<Hint> MakePairHint(const PlayableList& cards) const;
  Ptr<Hint> MakeDefaultHint(const PlayableList& cards) const;
  Ptr<Hint> HintForTotal(const PlayableList& cards, int total, const Reason& reason) const;
  Ptr<Hint> HintFor(PlayingCard* card, const Reason& reason) const;
};
}
