#pragma once
#include "app/Service.hpp"

namespace cribbage {
class GameBoard;

// FIXME: no piggy bank yet.
class PiggyBankManager : public ReadyService {
 public:
  static void ModifierPiggyBankReward(GameBoard&) {}
};
}
