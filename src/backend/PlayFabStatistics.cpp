#include "backend/PlayFabStatistics.hpp"

#include "app/NotificationManager.hpp"
#include "app/PlayerData.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabExchange.hpp"
#include "backend/PlayFabShared.hpp"
#include "progression/LevelManager.hpp"

namespace cribbage {
using Store = PlayFabDataStore;
static int ValueOf(const Statistics& statistics, const std::string& key) {
  const auto found = statistics.find(key);
  return found == statistics.end() ? 0 : found->second;
}

int PlayFabStatistics::GetStatistic(const std::string& key) {
  return ValueOf(Store::statistics(), key) + ValueOf(Store::statisticsQueue(), key);
}
int PlayFabStatistics::GetHighScoreStatistic(const std::string& key) {
  return std::max(ValueOf(Store::statistics(), key), ValueOf(Store::highScoreQueue(), key));
}
void PlayFabStatistics::IncrementStatistic(const std::string& key, int value) {
  Store::statisticsQueue()[key] += value;
  Store::MarkDirty(Store::statisticsQueue());
}
void PlayFabStatistics::SetHighScoreStatistic(const std::string& key, int value) {
  Store::highScoreQueue()[key] = value;
  Store::MarkDirty(Store::highScoreQueue());
}
void PlayFabStatistics::GetUserStatistics(PlayFabHandler<GetPlayerStatisticsResult> handler) {
  CallWhenLoggedIn("GetPlayerStatistics", EmptyResult(), std::move(handler));
}
void PlayFabStatistics::UpdateUserStatistics(const std::vector<StatisticUpdate>& statistics,
                                             PlayFabHandler<EmptyResult> handler) {
  CallWhenLoggedIn("UpdatePlayerStatistics", Json{{"Statistics", ToJson(statistics)}}, std::move(handler));
}

namespace {
struct PreviousSession : std::optional<Utc> {};
}
void PlayFabSessions::RecordSession(Utc date) {
  const auto& queue = Store::sessionQueue();
  const auto before = queue.empty() ? Store::sessionInfo().lastSession : queue.back().date;
  static_cast<std::optional<Utc>&>(PlayerData::Of<PreviousSession>()) = before.value_or(date);
  Store::sessionQueue().push_back({date});
  Store::MarkDirty(Store::sessionQueue());
}
int64_t PlayFabSessions::sessionCount() { return Store::sessionInfo().count + int64_t(Store::sessionQueue().size()); }
Utc PlayFabSessions::LastSession() {
  const std::optional<Utc> previous = PlayerData::Of<PreviousSession>(), known = Store::sessionInfo().lastSession;
  return previous ? *previous : known.value_or(engine::TheClock().UtcNow());
}
Utc PlayFabStatistics::FirstSessionDateTime() {
  const auto& queue = Store::sessionQueue();
  return Store::sessionInfo().firstSession.value_or(queue.empty() ? engine::TheClock().UtcNow() : queue.front().date);
}

int PlayFabStatistics::ExperienceLevel() { return Store::sessionInfo().experienceLevel; }
int64_t PlayFabStatistics::ExperiencePoints() { return Store::sessionInfo().ExperiencePoints(); }
static void SetExperience(int level, int points) {
  Store::sessionInfo().experienceLevel = level;
  Store::sessionInfo().SetExperiencePoints(points);
  Store::MarkDirty(Store::sessionInfo());
}
void PlayFabStatistics::UpdateExperience(int level, int64_t points) {
  SetExperience(level, int(points));
  UpdatePlayerExperience();
}
void PlayFabStatistics::UpdatePlayerExperience() {
  UpdateUserStatistics({{"experiencePoints", int(ExperiencePoints())}, {"experienceLevel", ExperienceLevel()}},
                       [](const EmptyResult*, const PlayFabError* error) {
                         if (error)
                           LogInfo("Error: {}", error->ErrorMessage);  // sent again when a reply has less
                         else
                           PlayFabLog("Successfully updated experience");
                       });
}

void PlayFabExchange::UpdateStatistics(const Statistics& statistics) {
  Store::statistics() = statistics;
  Store::MarkDirty(Store::statistics());
  if (!statistics.contains("experienceLevel") || !statistics.contains("experiencePoints")) return;
  const int level = ValueOf(statistics, "experienceLevel"), own = PlayFabManager::ExperienceLevel();
  const auto post = [](NotificationName name) { NotificationManager::PostNotification(name); };
  const int points = LevelManager::CheckExpByOverflowSynk(ValueOf(statistics, "experiencePoints"), level,
                                                          "SyncjPlayFabData", [&](bool rejected) {
                                                            if (!rejected) return;
                                                            SetExperience(own, 0);
                                                            post(LevelManager::ExperienceUpdatedNotifiation);
                                                          });
  if (own < level) {
    SetExperience(level, points);
    post(LevelManager::LevelUpdatedNotificaton), post(LevelManager::ExperienceUpdatedNotifiation);
  } else if (own == level && PlayFabManager::ExperiencePoints() < points) {
    SetExperience(level, points);
    post(LevelManager::ExperienceUpdatedNotifiation);
  } else if (own > level || PlayFabManager::ExperiencePoints() > points)
    PlayFabManager::UpdatePlayerExperience();  // earned without a connection
}
}
