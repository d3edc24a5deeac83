#include "app/records/ActionProgressData.hpp"

#include "app/records/Tasks.hpp"

namespace cribbage {
void ActionProgressData::Fields(Archive& a) {
  a("mode", mode), a("type", type), a("score", score), a("n", n), a("action", action);
  a("progress", progress), a("goal", goal);
}

void ActionProgressData::InitGoal() {
  if (goal != 0 || n.empty()) return;
  if (n.find('|') != n.npos) n = DrawnChoice(n);
  goal = std::stoi(DrawnValue(n));
}
}
