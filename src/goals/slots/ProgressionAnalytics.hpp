#pragma once
#include "app/PlayerRecord.hpp"
#include "engine/living.hpp"

namespace cribbage {
struct Notification;

// What is reported of the slots. Each of these subscribes itself and lives as long as the process.
class DiffLevelUnlocked : public engine::Living {  // how long a league took
 public:
  DiffLevelUnlocked();

 private:
  void Report();
};
class GoalCompletedGamePlay : public engine::Living {  // games and minutes of each goal
 public:
  GoalCompletedGamePlay();

 private:
  void CountGame();
};
class GoalCompletedTotalPerDay : public engine::Living {
 public:
  GoalCompletedTotalPerDay();
  static void AddOneDay() { ++s_extraDayes; }  // for the debug console

 private:
  static void CheckDay();
  static inline int s_extraDayes = 0;
};
struct ProgressionAnalytics : engine::Living {
  ProgressionAnalytics();
  DiffLevelUnlocked leagues;
  GoalCompletedGamePlay games;
  GoalCompletedTotalPerDay days;
};
}
