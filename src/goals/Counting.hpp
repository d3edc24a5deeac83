#pragma once
#include "app/GameNotificationMove.hpp"
#include "app/records/Tasks.hpp"

// Challenges and goals count the same things.
namespace cribbage {
struct CountedTask {
  const std::string& type;
  GameMode gameMode;
  const TaskParameters& parameters;
  const std::string* Parameter(const char* name) const;  // null: there is none
  bool Has(const char* name, std::string_view value) const;
  bool Matches(const GameBoard& board) const {
    return gameMode == GameMode::None || gameMode == board.configuration.gameMode;
  }
};
struct TaskProgress {
  int added = 0;
  bool resets = false;  // after that
};
bool IsCounted(const std::string& type);  // whether there is such a kind of goal or challenge
// What a move brings; it may be missing, and then only the end of the game counts.
TaskProgress ProgressOf(const CountedTask& task, const GameNotificationMove& shown);
bool CountsPowerup(const CountedTask& task, const std::string& powerup);
}
