#pragma once
#include <string>

#include "app/ItemTypes.hpp"
#include "base/counted.hpp"

namespace cribbage {
class Reward;

// What videos have brought. It is noted with its player before any screen shows it: whoever closes the game instead of
// collecting it has it after the next login.
struct VideoRewards {
  struct Entry;
  // Coins, or hours of double experience; an item of the catalogue is granted by the back end.
  static std::string Note(RewardType type, int amount, const std::string& item = {});
  static void Collect(const std::string& id);  // once, however often it is asked
  static void CollectAll();
  static Ptr<Reward> ToCollect(const std::string& id, RewardType type, int amount);  // for a screen that shows it
};
}
