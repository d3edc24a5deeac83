#include "goals/wheel/SpinWheelData.hpp"

#include "base/text.hpp"
#include "cloud/variables/Experiments.hpp"

namespace cribbage {
SpinWheelData::SpinWheelData(const DailyWheelConfig& config, int level) {
  const DailyWheelTier* reached = nullptr;
  for (auto& tier : config.dailyWheelTiers)
    if (tier.unlockLevel <= level) reached = &tier;
  if (!reached) return;
  SpinPricing = base::Split(reached->spinPricing, ',');
  IsUnlockLevel = true;
  const auto* table = ABTestSpinWheel::GetWheelSectorData(reached->spinWheelTableId);
  if (!table) return;
  standartSectorsData = table->wheelSectorsConfig;
  jackPotSectorData = table->jackpotSectorConfig;
}

std::vector<StandartSectorConfig> SpinWheelData::GetSectorsList(int jackPotDay) const {
  auto sectors = standartSectorsData;
  if (!jackPotSectorData) return sectors;
  auto& jackpot = sectors.emplace_back();
  static_cast<WheelSectorBase&>(jackpot) = *jackPotSectorData;
  jackpot.rewardItemId = jackPotSectorData->GetrewardID(jackPotDay);
  return sectors;
}
}
