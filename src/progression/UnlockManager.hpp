#pragma once
#include <vector>

#include "app/ItemTypes.hpp"
#include "app/Service.hpp"

namespace cribbage {
// FIXME: nothing unlocks with a level yet.
class UnlockManager : public ReadyService {
 public:
  static std::vector<UnlockType> ItemsUnlockedAtLevel(int) { return {}; }
};
}
