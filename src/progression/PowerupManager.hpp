#pragma once
#include <functional>

#include "app/NotificationName.hpp"
#include "base/event.hpp"
#include "core/rules/Enums.hpp"

namespace cribbage {
// Power-ups that the player has, each with a number of uses.
struct PowerupManager {
  static inline Event<std::string, int> OnPowerupUsed;  // the item's id, and how many are left
  static const std::string& ItemId(PowerupType type);   // throws for None
  static int GetBalance(PowerupType type);
  static bool IsUnlocked(PowerupType type);
  static void UsePowerup(PowerupType type, std::function<void(const std::string& error)> handler);  // empty: used
  static void GiveBack(PowerupType type);  // used, but too late for an effect: the next one costs nothing
  // The back end has not answered a use yet, or its effect has not begun: meanwhile nothing else may happen in the
  // game.
  static bool IsUsing();
  static NotificationName BalanceUpdatedNotification(PowerupType type);  // data: how many are left
};

// A power-up whose effect takes its time.
class PowerupAtWork {
 public:
  PowerupAtWork();
  ~PowerupAtWork();
  PowerupAtWork(const PowerupAtWork&) = delete;
};
}
