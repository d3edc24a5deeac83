#pragma once
#include "core/rules/Move.hpp"

namespace cribbage {
// The move that the board suggests to a player who hesitates.
class Hint : public Saved {
 public:
  Hint() = default;
  Hint(int player, Ptr<cribbage::Move> move, Reason reason)
      : Player(player), Move(std::move(move)), Reason(std::move(reason)) {}
  void Fields(Archive& a) override;

  MoveType Type = MoveType::CardPlay;
  int Player = 0;
  Ptr<cribbage::Move> Move;
  cribbage::Reason Reason;
};
}
