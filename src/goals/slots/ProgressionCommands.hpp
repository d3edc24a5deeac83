#pragma once
#include <functional>

#include "goals/slots/ProgressionData.hpp"

// What the slots ask of the back end. Whatever pays or brings something happens once, however late the answer comes.
namespace cribbage {
struct GoalCollectResponseData {
  std::string grantedItemId;
  int starsCoins = 0;
  void Fields(Archive& a);
};
struct ProgressionTutorialResponseData {
  int starsCoins = 0;
  void Fields(Archive& a);
};
using SlotTask = std::function<void()>;

struct CollectGoalProgressionRewardCommand {
  static constexpr auto REQUEST_COMMAND = "onCollectGoalReward";
  // The manager hears of the reward by itself, also after a restart; `callback` gets null when there is none yet.
  static void CollectGoalReward(int index, const GoalProgressionData& slot, const std::string& version,
                                std::function<void(const GoalCollectResponseData*)> callback);
};
struct CollectProgressionMedalCommand {
  static void CollectProgressionMedal(const ProgressionData& data);
};
struct ProgressionTutorialCommand {
  static constexpr auto REQUEST_COMMAND = "onProgressionTutorial";
  static void StartFTUEOfProgression(const std::string& progressionVersion, std::function<void(int stars)> callback);
};
struct RefreshGoalProgressionByAdCommand {
  static void Refresh(SlotTask callback);
};
// `callback` does what was paid for; false: it can't any more.
struct RefreshGoalProgressionByCoinsCommand {
  static void Refresh(EnumGoalType goalType, std::function<bool()> callback);
};
struct SkipGoalProgressionCommand {
  static void Skip(EnumGoalType goalType, std::function<bool()> callback);
};

struct ProgressionSystemLog {
  static void LogError(const std::string& text);
  static void RequestError(const std::string& requestName, const std::string& error) {
    LogError("Request Error [" + requestName + "] " + error);
  }
  static void AddErrorLogic(const std::string& text) { LogError("Logic Error: " + text); }
};
}
