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
  static bool IsUsing();                                                 // the back end has not answered a use yet
  static NotificationName BalanceUpdatedNotification(PowerupType type);  // data: how many are left
};
}
