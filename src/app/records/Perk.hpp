#pragma once
#include "base/archive.hpp"
#include "core/rules/Enums.hpp"

namespace cribbage {
ENUMERATION(PerkType, CompleteTimers, Coins, FreePlay, InstantCompleteDiscount, GameTypeDiscount, XP, FreeTimerRecharge)

// An advantage for a while, as the title data defines it.
struct Perk {
  std::string id, title, description;
  PerkType type{};
  std::map<std::string, Json> filters, properties;
  void Fields(Archive& a);

  Json GetProperty(const std::string& name) const;  // null for none
  int Duration() const;                             // in minutes; 0: at once, -1: without end
  std::string PurchaseId() const;
  std::string PrefabPath() const;
  float Discount() const;
  float Multiplier() const;
  cribbage::GameMode GameMode() const;
  int Amount() const;
  bool IsActive() const;
};
}
