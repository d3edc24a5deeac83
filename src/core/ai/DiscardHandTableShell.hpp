/*
 * Defines the source of crib rates and an implementation that looks them up in two maps filled at
 * construction.
 */
#pragma once
#include <map>
#include <string>

namespace cribbage {
// What a pair of cards is worth in the crib, in hundredths of a point.
class IDiscardTable {
 public:
  // Needed because the discard hint owns its table through a pointer to this interface.
  virtual ~IDiscardTable() = default;
  virtual int GetPlayerPairCribRate(const std::string& pairId) const = 0;
  virtual int GetOpponentPairCribRate(const std::string& pairId) const = 0;
};

class DiscardHandTableShell : public IDiscardTable {
 public:
  DiscardHandTableShell();
  int GetPlayerPairCribRate(const std::string& pairId) const override { return RateIn(playerCribTable, pairId); }
  int GetOpponentPairCribRate(const std::string& pairId) const override { return RateIn(opponentCribTable, pairId); }

 private:
  using Table = std::map<std::string, int>;
  static int RateIn(const Table& table, const std::string& pairId) {
    const auto found = table.find(pairId);
    // An unknown id gives 0 instead of an error, and the lookup adds no entry.
    return found == table.end() ? 0 : found->second;
  }
  Table playerCribTable, opponentCribTable;
};
}
