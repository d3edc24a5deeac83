#pragma once
#include <map>
#include <string>

#include "app/PlayerData.hpp"
#include "goals/slots/ProgressionData.hpp"

namespace cribbage {
// The state of each slot waits for the next sync. Taking it clears the need.
struct SyncProgressinCommand {
  static void Sync(const IProgressionData& data) {
    Waiting now{.needed = true};
    for (int i = 0; i < data.GoalsAmount(); ++i)
      now.values[data.GetGoalByIndex(i)->GoalID()] = int(data.GetGoalByIndex(i)->State());
    Mine() = std::move(now);
  }
  static bool NeedToSync() { return Mine().needed; }
  static std::map<std::string, int> s_syncData() {
    Mine().needed = false;
    return Mine().values;
  }
  static void SendAgain() { Mine().needed = true; }

 private:
  struct Waiting {
    std::map<std::string, int> values;
    bool needed = false;
  };
  static Waiting& Mine() { return PlayerData::Of<Waiting>(); }
};
}
