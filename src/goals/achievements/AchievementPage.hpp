#pragma once

namespace engine {
class Object;
}
namespace cribbage {
// What the profile and its tutorial ask of the page of achievements.
struct AchievementPage {
  static bool AchievementBlockItemsAvailible();  // it holds at least one row
  static engine::Object* FirstRow();             // null when nothing on it can be claimed
  static engine::Object* FirstClaimButton();     // as well
};
}
