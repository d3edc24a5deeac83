#include "app/records/SpinWheel.hpp"

namespace cribbage {
static void Weights(Archive& a, WheelSectorBase& sector) {
  a("weightDefault", sector.weightDefault), a("weightReengage", sector.weightReengage);
}
void StandartSectorConfig::Fields(Archive& a) { Weights(a, *this), a("rewardItemId", rewardItemId); }
void JackPotSectorConfig::Fields(Archive& a) { Weights(a, *this), a("rewardItemsId", rewardItemsId); }
void WheelSectorData::Fields(Archive& a) {
  a("wheelSectorsConfig", wheelSectorsConfig), a("jackpotSectorConfig", jackpotSectorConfig);
}
void DailyWheelTier::Fields(Archive& a) {
  a("unlockLevel", unlockLevel), a("spinWheelTableId", spinWheelTableId), a("spinPricing", spinPricing);
}
void DailyWheelConfig::Fields(Archive& a) { a("dailyWheelTiers", dailyWheelTiers); }
void SpinWheelABTestConfig::Fields(Archive& a) {
  a("dailyWheelConfig", dailyWheelConfig), a("sectorsData", sectorsData);
}

std::string JackPotSectorConfig::GetrewardID(int day) const {
  if (rewardItemsId.empty()) return {};
  return rewardItemsId[day >= 0 && day < RewardCount() ? size_t(day) : 0];
}
}
