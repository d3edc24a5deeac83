#pragma once
#include <optional>

#include "app/records/SpinWheel.hpp"

namespace cribbage {
// The spins of one visit to the wheel; each wins another sector.
struct SpinWheelSession {
  int spinCount = 0;
  std::vector<int> spinSectorsWin;
  std::optional<int> certain;  // a tester wants to see this sector

  bool CanWin(const std::vector<StandartSectorConfig>& sectors, bool isReengage) const;
  int GetSpinResult(const std::vector<StandartSectorConfig>& sectors, bool isReengage);  // only while one can win

 private:
  int WeightOf(const std::vector<StandartSectorConfig>& sectors, size_t index, bool isReengage) const;
};
}
