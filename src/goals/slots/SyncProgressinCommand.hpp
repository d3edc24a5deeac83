#pragma once
#include <map>
#include <string>

#include "app/PlayerData.hpp"

namespace cribbage {
// Progress that waits for the next sync. Taking it clears the need.
struct SyncProgressinCommand {
  static bool NeedToSync() { return Mine().needed; }
  static std::map<std::string, int> s_syncData() {
    Mine().needed = false;
    return Mine().values;
  }
  static void Set(const std::string& name, int value) { Mine().values[name] = value, Mine().needed = true; }
  static void SendAgain() { Mine().needed = true; }

 private:
  struct Waiting {
    std::map<std::string, int> values;
    bool needed = false;
  };
  static Waiting& Mine() { return PlayerData::Of<Waiting>(); }
};
}
