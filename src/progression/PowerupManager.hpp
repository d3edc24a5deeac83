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
  static bool IsUsing();                   // a use is under way, or another Decision
  static NotificationName BalanceUpdatedNotification(PowerupType type);  // data: how many are left
};

// What the player has decided takes its time: a power-up is paid, two cards go to the crib. Until it has had its effect
// he can decide nothing else in the game.
class Decision {
 public:
  Decision();
  ~Decision();
  Decision(const Decision&) = delete;
};
}
