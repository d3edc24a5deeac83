#pragma once
#include "app/records/ItemInstance.hpp"

namespace cribbage {
struct PiggyBankDefinition;

// A player's pig, as the game shows it.
struct PiggyBankCustomData {
  bool lockForCalculation = false;  // its time is over, but it is paid for: it takes no more coins
  int Min = 0, Max = 0;             // from when on it can be bought; what fits in
  int TotalReward = 0;
  int LastAddedReward = 0;  // by the last game, until the lobby has shown it
  bool IsInfinite = true;
  Utc ExpiredDate{};

  void Update(const ItemInstance& bank, int total);
  void UpdateByDifinition(const PiggyBankDefinition& definition, int total);
  void UpdateData(int min, int max, int duration, Utc start, int total);
  void UpdatePiggyBankReward(int coins);
  int64_t SecondsLeftToExpired() const;  // 0 also when it has no end
  bool HasExpired() const { return !IsInfinite && SecondsLeftToExpired() == 0; }
  bool CanBeBought() const { return TotalReward >= Min; }
  bool IsFull() const { return TotalReward >= Max; }
};
}
