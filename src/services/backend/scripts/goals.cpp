#include "services/backend/script.hpp"

// Gifts of goals. What is played on the device can't be checked here, so only as many are given as can be earned.
namespace services {
static Json GiveGift(Account& player, const std::string& table) {
  constexpr size_t mostADay = 6;
  const auto dayAgo = engine::ToIso(player.Now() - std::chrono::hours(24));
  auto given = player.JsonValue("gifts", Json::array(), Writer::Hidden).get<std::vector<std::string>>();
  std::erase_if(given, [&](auto& time) { return time <= dayAgo; });
  if (given.size() >= mostADay) Refuse(BackendCode::NotAllowed, "No more gifts today");
  given.push_back(engine::ToIso(player.Now()));
  player.SetValue("gifts", Json(given).dump(), Writer::Hidden);
  const auto gift = Draw(player, table);
  player.Grant(gift);
  return {{"grantedItemId", gift}};
}
SCRIPT(collectDailyGoalReward) { return GiveGift(player, "gifts.daily"); }
SCRIPT(onCollectWeeklyGoalReward) { return GiveGift(player, "gifts." + Text(arguments, "difficulty")); }
}
