#pragma once
#include "offers/piggybank/PiggyBankCustomData.hpp"

namespace cribbage {
// What players do with their pig, and after how many games.
struct PiggyBankAnalytics {
  static void CheckOnFirstTimeUnlockPiggyBank(bool isCurrentUser);
  static void CheckOnAnalyticInGamePassed(const PiggyBankCustomData& bank);
  static void OnExpiredPiggyBank(int coins);
  static void OnPurchasePiggyBank(int coins);
  static void ResetPiggyBank();
};
}
