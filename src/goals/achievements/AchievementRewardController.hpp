#pragma once
#include "app/records/AchievementConfig.hpp"

namespace cribbage {
class ActiveAchievementItem;

// Boxes, what they hold, and the way to the player.
struct AchievementRewardController {
  static std::optional<LootBoxItem> GetLootBoxByID(const std::string& lootBoxId);  // drawn; nothing for an empty box
  static std::string GetRewardBoxAssetIdByRewardId(const std::string& rewardId);

  enum class Answer { Granted, TakenElsewhere, Refused };
  using Answered = std::function<void(Answer answer, const std::string& itemId)>;
  // The account grants each tier once, however often it is asked, and only its answer ends the tier: also when the
  // screen has gone or the program was started again.
  static void GrantLootBoxItem(const ActiveAchievementItem& item, const std::string& itemId, Answered answered);
  static bool IsUnderWay(const ActiveAchievementItem& item);
};
}
