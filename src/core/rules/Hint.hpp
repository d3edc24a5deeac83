#pragma once
#include "core/rules/Move.hpp"

namespace cribbage {
// The move that the board suggests to a player who hesitates.
class Hint : public Saved {
 public:
  Hint() = default;
  Hint(int player, Ptr<Move> move, Reason reason = {})
      : player(player), move(std::move(move)), reason(std::move(reason)) {}
  void Fields(Archive& a) override;

  MoveType type = MoveType::CardPlay;
  int player = 0;
  Ptr<Move> move;
  Reason reason;
};
}
