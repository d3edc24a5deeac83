#pragma once
#include <cstdint>

#include "engine/task.hpp"

namespace cribbage {
struct ExpBoostModifyData {
  int64_t xp = 0, bonus = 0;
};

// FIXME: nobody is a member of the club yet.
struct ClubSubscriptionManager {
  static engine::Task<> Initialize() { return engine::Finished(); }
  static bool CheckNoAdsBenefitsModifier() { return false; }
  static bool IsInitialized() { return false; }
  static void CheckBenefitModifier(ExpBoostModifyData&) {}
};
}
