#include "progression/LevelManager.hpp"

#include <algorithm>
#include <limits>

#include "app/NotificationManager.hpp"
#include "backend/PlayFabManager.hpp"

namespace cribbage {
int LevelManager::level() { return PlayFabManager::ExperienceLevel(); }
int64_t LevelManager::awardedXP() { return PlayFabManager::ExperiencePoints(); }

// FIXME: the title data brings the table of levels when the back end is built.
int64_t LevelManager::ThresholdForLevel(int level) { return 50 + 25 * std::clamp(level, 1, 50); }

void LevelManager::AddExperience(int64_t points, const std::function<void(bool, int64_t)>& handler) {
  const int before = level();
  int now = before;
  int64_t xp = awardedXP();
  // Sums beyond 32 bits are an overflow of the caller, not a reward.
  if (points > 0 && points < std::numeric_limits<int32_t>::max()) xp += points;
  for (; xp >= ThresholdForLevel(now); ++now) xp -= ThresholdForLevel(now);
  PlayFabManager::UpdateExperience(now, xp);
  if (handler) handler(now > before, xp);
  NotificationManager::PostNotification(ExperienceUpdatedNotifiation);
  if (now > before) NotificationManager::PostNotification(LevelUpdatedNotificaton);
}
}
