#pragma once
#include "app/records/SpinWheel.hpp"

namespace cribbage {
// The wheel of the player's level. It keeps copies, because the next login replaces the title data.
class SpinWheelData {
 public:
  SpinWheelData() = default;
  SpinWheelData(const DailyWheelConfig& config, int level);

  std::vector<StandartSectorConfig> GetSectorsList(int jackPotDay) const;  // the jackpot is the last one
  int SectorsCount() const { return int(standartSectorsData.size()) + 1; }
  bool HasSpinWheelDataTrue() const { return !standartSectorsData.empty() && jackPotSectorData; }
  const std::vector<StandartSectorConfig>& WheelSectorsData() const { return standartSectorsData; }
  const std::optional<JackPotSectorConfig>& WheelJackPotSectorData() const { return jackPotSectorData; }

  std::vector<std::string> SpinPricing;
  bool IsUnlockLevel = false;

 private:
  std::vector<StandartSectorConfig> standartSectorsData;
  std::optional<JackPotSectorConfig> jackPotSectorData;
};
}
