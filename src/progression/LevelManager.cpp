/*
 * Turns experience points into levels, on top of the level and points that PlayFabManager holds;
 * nothing is cached here. A change works out the new pair, hands it over with UpdateExperience and
 * only then posts notifications, so observers that ask again find the new values. How many points
 * a level needs comes from a table in the title data, picked by an experiment variable.
 */
#include "progression/LevelManager.hpp"

#include <limits>

#include "analytics/AnalyticsManager.hpp"
#include "analytics/DynamicStatisticsTrackingManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
// Held in 64 bits, so that sums and points wider than an int can be compared with it before they
// are narrowed.
constexpr int64_t kTooMuch = std::numeric_limits<int32_t>::max();
static void Post(NotificationName name) { NotificationManager::PostNotification(name); }
static void Reach(int level) {
  AnalyticsManager::LogLevelUp(level);
  PlayFabManager::LogLevelUp(level, 0);  // now, because its dialog may never be seen
}

int LevelManager::level() { return PlayFabManager::ExperienceLevel(); }
int64_t LevelManager::awardedXP() { return PlayFabManager::ExperiencePoints(); }

// Throws when the tables are missing or empty. A chosen table that does not exist falls back to
// the default one; if that is missing as well, at() throws.
const std::vector<LevelDefinition>& LevelManager::levels() {
  const auto& tables = PlayFabManager::TitleData().levelDefinitions;
  if (!tables) throw std::invalid_argument("Missing level tables: levelDefinitions");
  if (tables->empty()) throw std::invalid_argument("Empty level table list");
  if (!tables->contains(DEFAULT_LEVEL_TABLE_ID))
    LogWarning("Level tables 'levelDefinitions' missing default identifier '{}'", DEFAULT_LEVEL_TABLE_ID);
  auto id = VariableManager::GetVariable(ABTestPredefinedVariable::LevelsTableId, DEFAULT_LEVEL_TABLE_ID);
  if (id != DEFAULT_LEVEL_TABLE_ID && !tables->contains(id)) {
    LogWarning("[LevelManager] Could not find table '{}'. Reverting to '{}'", id, DEFAULT_LEVEL_TABLE_ID);
    id = DEFAULT_LEVEL_TABLE_ID;
  }
  return tables->at(id);
}
const LevelDefinition& LevelManager::GetDefinitionForLevel(int level) {
  const auto& table = levels();
  // Level 1 is entry 0. In a table of 50, levels 0 and -3 give entry 0, and level 80 gives entry
  // 49. With an empty table the subtraction wraps round and at() throws.
  return table.at(std::min(size_t(std::max(1, level)), table.size()) - 1);
}

// Points far beyond the level's threshold are no player's work.
static int CheckToAddXpPoint(int current, int add) {
  // Negative input counts as 0. The threshold is that of the stored level, which suits
  // AddExperience: once it has moved up a level, it comes here with 0 points.
  current = std::max(0, current), add = std::max(0, add);
  const int threshold = LevelManager::xpThreshold();
  // With a threshold of 100, 110 points are still accepted, while 111 are logged and counted as 0.
  if (current > threshold + 10) {
    PlayFabManager::LogEvent("Exp_Value_Overflow",
                             {{"current_XP_points", current}, {"addPoints", add}, {"xpThreshold", threshold}});
    current = 0;
  }
  // Widened before adding, because the sum of two ints may not fit in an int.
  if (int64_t{current} + add < kTooMuch) return current + add;
  PlayFabManager::LogEvent("Exp_Value_Overflow", {{"current_XP_points", current}, {"addPoints", add}});
  return 0;
}
void LevelManager::AddExperience(int64_t points, const std::function<void(bool, int64_t)>& handler) {
  const int before = level();
  int now = before, xp = int(awardedXP());
  // Too large an amount is dropped whole, not cut down. Zero or negative points skip the loop, but
  // the update and its notification still follow.
  int64_t remaining = points < kTooMuch ? points : 0;
  while (remaining > 0) {
    const int threshold = ThresholdForLevel(now);
    // Goes no further than the next threshold. With thresholds of 100, 90 points and 130 more: 10
    // complete the level, 100 the next one, and 20 remain. Thresholds must be above 0, or the
    // remainder would never shrink.
    const int step = int(std::min(remaining, int64_t{threshold} - xp));
    xp = CheckToAddXpPoint(xp, step);
    if (xp >= threshold) {
      Reach(++now);
      xp = 0;
    }
    remaining -= step;
  }
  // Stored once, after all levels are passed. The handler runs before the notifications, and
  // LevelUpdated is posted once even if several levels were gained.
  PlayFabManager::UpdateExperience(now, xp);
  if (handler) handler(now > before, awardedXP());
  Post(ExperienceUpdatedNotifiation);
  if (now == before) return;
  Post(LevelUpdatedNotificaton);
  DynamicStatisticsTrackingManager::ActivateTracker("level");
}

bool LevelManager::CheckXPAndLevelUp() {
  const int threshold = xpThreshold();
  if (awardedXP() < threshold) return false;
  Reach(level() + 1);
  DynamicStatisticsTrackingManager::ActivateTracker("level");
  // The surplus moves along: 130 points at a threshold of 100 leave 30 in the next level. Only one
  // level is gained per call, even if the surplus would do for another.
  PlayFabManager::UpdateExperience(level() + 1, awardedXP() - threshold);
  Post(ExperienceUpdatedNotifiation), Post(LevelUpdatedNotificaton);
  return true;
}
int LevelManager::CheckExpByOverflowSynk(int64_t addXpPoint, int currentLevel, const std::string&,
                                         const std::function<void(bool)>& handler) {
  // At a threshold of 100, 110 passes and 111 is rejected. Small negative amounts pass unchanged.
  const bool rejected = std::abs(addXpPoint) > kTooMuch || addXpPoint > ThresholdForLevel(currentLevel) + 10;
  if (handler) handler(rejected);
  return rejected ? 0 : int(addXpPoint);
}
int LevelManager::CheckExpByOverflow(int64_t addXpPoint, const std::string&) {
  return addXpPoint < kTooMuch ? int(addXpPoint) : 0;
}

void LevelManager::RemoveExperience(int points) {
  // Stops at 0, so taking points away never costs a level.
  PlayFabManager::UpdateExperience(level(), std::max<int64_t>(0, awardedXP() - points));
  Post(ExperienceUpdatedNotifiation);
}
void LevelManager::SetZeroExperience() {
  PlayFabManager::UpdateExperience(level(), 0);
  Post(ExperienceUpdatedNotifiation);
}
void LevelManager::IncrementLevel() {
  PlayFabManager::UpdateExperience(level() + 1, 0);
  Post(LevelUpdatedNotificaton);
}
void LevelManager::DecrementLevel() {
  // Level 1 is the lowest; there the call only clears the points.
  PlayFabManager::UpdateExperience(std::max(1, level() - 1), 0);
  Post(LevelUpdatedNotificaton);
}
}
