#pragma once
#include "base/archive.hpp"

// The daily wheel as the back end describes it.
namespace cribbage {
struct WheelSectorBase {
  int weightDefault = 0, weightReengage = 0;
  int GetWeight(bool isReengage) const { return isReengage ? weightReengage : weightDefault; }
};
struct StandartSectorConfig : WheelSectorBase {
  std::string rewardItemId;
  void Fields(Archive& a);
};
struct JackPotSectorConfig : WheelSectorBase {
  std::vector<std::string> rewardItemsId;  // one for each day, in turn
  int RewardCount() const { return int(rewardItemsId.size()); }
  std::string GetrewardID(int day) const;
  void Fields(Archive& a);
};
struct WheelSectorData {
  std::vector<StandartSectorConfig> wheelSectorsConfig;
  std::optional<JackPotSectorConfig> jackpotSectorConfig;
  void Fields(Archive& a);
};

struct DailyWheelTier {
  int unlockLevel = 0;
  std::string spinWheelTableId, spinPricing;  // "free,RV": what each spin of a visit costs
  void Fields(Archive& a);
};
struct DailyWheelConfig {
  std::vector<DailyWheelTier> dailyWheelTiers;
  void Fields(Archive& a);
};
struct SpinWheelABTestConfig {
  std::map<std::string, DailyWheelConfig> dailyWheelConfig;
  std::map<std::string, WheelSectorData> sectorsData;
  void Fields(Archive& a);
};
}
