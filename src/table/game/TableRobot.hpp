#pragma once
#include "engine/robot.hpp"
#include "table/cards/CardController.hpp"

namespace cribbage {
// Plays at the table as a person would: touches a card or a button that can be touched.
class TableRobot {
 public:
  explicit TableRobot(engine::Robot& robot) : robot(robot) {}
  bool Act();  // false: there is nothing to do at this moment
  // Until the condition holds; throws when the game has stood still for so long.
  void PlayUntil(const std::function<bool()>& condition, double patience = 60);

 private:
  bool PressButton();
  bool ChooseCard();
  engine::Robot& robot;
};
}
