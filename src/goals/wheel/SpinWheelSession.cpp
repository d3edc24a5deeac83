#include "goals/wheel/SpinWheelSession.hpp"

#include <algorithm>

#include "base/random.hpp"

namespace cribbage {
using Sectors = std::vector<StandartSectorConfig>;

int SpinWheelSession::WeightOf(const Sectors& sectors, size_t index, bool isReengage) const {
  const bool isWon = std::ranges::find(spinSectorsWin, int(index)) != spinSectorsWin.end();
  return isWon ? 0 : std::max(0, sectors[index].GetWeight(isReengage));
}
bool SpinWheelSession::CanWin(const Sectors& sectors, bool isReengage) const {
  for (size_t i = 0; i < sectors.size(); ++i)
    if (WeightOf(sectors, i, isReengage) > 0) return true;
  return false;
}
int SpinWheelSession::GetSpinResult(const Sectors& sectors, bool isReengage) {
  int total = 0;
  for (size_t i = 0; i < sectors.size(); ++i) total += WeightOf(sectors, i, isReengage);
  int drawn = Rng().Range(0, total);
  size_t result = 0;
  while ((drawn -= WeightOf(sectors, result, isReengage)) >= 0) ++result;
  return spinSectorsWin.emplace_back(std::exchange(certain, {}).value_or(int(result)));
}
}
