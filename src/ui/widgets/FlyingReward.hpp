#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// A reward on its way: coins, medals or tokens fly to where they are counted.
struct RewardFlight {
  std::string art = "coin";
  int amount = 1;
  Ref<Object> from, to;
  // Told of each piece that lands, with its share: the number there counts up by it. Together they are the amount,
  // even when the screen closes before.
  std::function<void(int part)> landed;
};
engine::Task<> FlyReward(RewardFlight flight);

class FlyingReward : public Component {
 public:
  engine::View piece;
  FIELDS(Component, piece)
  engine::Task<> Fly(RewardFlight toFly);

 private:
  void Destroyed() override;
  void Land(int part);
  RewardFlight flight;
  int inAir = 0;
  engine::Completion<> done;
};
}
