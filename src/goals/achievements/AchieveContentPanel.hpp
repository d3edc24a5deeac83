#pragma once

namespace cribbage {
// FIXME: the profile's page of achievements, without any.
struct AchieveContentPanel {
  static bool AchievementBlockItemsAvailible() { return false; }  // it holds at least one row
};
}
