#include "app/DefaultTextProvider.hpp"

#include <algorithm>

#include "app/ItemTypes.hpp"

namespace cribbage {
struct TextRow {
  int id;
  const char* texts[3];
};
static const TextRow rewardTexts[] = {
    {int(RewardType::Coins), {"STRING_REWARD_COIN", "STRING_REWARD_COINS", "Coins"}},
    {int(RewardType::GoldenHand), {"STRING_REWARD_GOLDENHAND", "STRING_REWARD_GOLDENHANDS", "Golden Hand"}},
    {int(RewardType::XP), {"STRING_REWARD_XP", "STRING_REWARD_XP", nullptr}},
    {int(RewardType::Undo), {"STRING_REWARD_UNDO", "STRING_REWARD_UNDOS", "Undo"}},
    {int(RewardType::PointDoubler), {"STRING_REWARD_POINTDOUBLER", "STRING_REWARD_POINTDOUBLERS", "Point Doubler"}},
};
static const TextRow unlockTexts[] = {
    {int(UnlockType::DailyGoal),
     {"STRING_UNLOCK_POWERUP_DAILYGOAL", "STRING_UNLOCK_POWERUP_DESCRIPTION_DAILYGOAL", nullptr}},
    {int(UnlockType::GoldenHand), {"", "", nullptr}},
    {int(UnlockType::PointDoubler),
     {"STRING_UNLOCK_POWERUP_POINTDOUBLER", "STRING_UNLOCK_POWERUP_DESCRIPTION_POINTDOUBLER", nullptr}},
    {int(UnlockType::Undo), {"STRING_UNLOCK_POWERUP_UNDO", "STRING_UNLOCK_POWERUP_DESCRIPTION_UNDO", nullptr}},
};

std::string DefaultTextProvider::GetMapTextById(TextTypeEnum textType, AssetId textId) {
  const bool unlock = textType >= TextTypeEnum::UnlockItemTitle;
  const auto column = int(textType) - (unlock ? int(TextTypeEnum::UnlockItemTitle) : 0);
  for (auto& row : unlock ? std::span<const TextRow>(unlockTexts) : std::span<const TextRow>(rewardTexts))
    if (row.id == textId.number && IsMember(textType) && row.texts[column]) return row.texts[column];
  return std::string(textId.name);
}
}
