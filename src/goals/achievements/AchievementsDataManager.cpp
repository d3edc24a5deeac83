#include "goals/achievements/AchievementsDataManager.hpp"

#include "app/PlayerRecord.hpp"
#include "app/logs/LogicLog.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "goals/achievements/TrackingStrategy.hpp"

namespace cribbage {
namespace {
struct ActiveAchievements {
  ActiveAchievementsData achievements;
  void Fields(Archive& a) { a("ActiveAchievements", achievements); }
};
PlayerRecord<ActiveAchievements>& Record() {
  static PlayerRecord<ActiveAchievements> kept{AchievementsDataManager::ACHIEVEMENT_PLAYER_DATA_KEY};
  return kept;
}
struct PushedAchievements {  // what the account has
  std::string text;
};
}

const ActiveAchievementsData& AchievementsDataManager::Data() { return Record()->achievements; }
const AchivementStateData* AchievementsDataManager::GetAchievementStateDataByID(const std::string& id) {
  const auto found = Data().find(id);
  return found == Data().end() ? nullptr : &found->second;
}
void AchievementsDataManager::Keep(const ActiveAchievementsData& changed) {
  Record().Change([&](auto& mine) {
    for (auto& [id, state] : changed) mine.achievements[id] = state;
  });
}
void AchievementsDataManager::Forget() {
  Record().Set({});
  SynkPlayFabData();
}

// Strategies keep a number, or an object with one.
static std::optional<int> ProgressOf(const Json& trackingState) {
  const auto& number = trackingState.is_object() ? trackingState.value("trackingState", Json()) : trackingState;
  return number.is_number_integer() ? std::optional(number.get<int>()) : std::nullopt;
}
static bool IsFurther(const AchivementStateData& cloud, const AchivementStateData& local) {
  if (cloud.achieveFinished) return true;
  if (cloud.currentTier != local.currentTier) return cloud.currentTier > local.currentTier;
  const auto progress = ProgressOf(cloud.trackingState);
  return progress && *progress > ProgressOf(local.trackingState).value_or(0);
}
ActiveAchievementsData AchievementsDataManager::Merged(ActiveAchievementsData local,
                                                       const ActiveAchievementsData& cloud) {
  for (auto& [id, state] : cloud)
    if (const auto [mine, isNew] = local.try_emplace(id, state); !isNew && IsFurther(state, mine->second))
      mine->second = state;
  return local;
}

// They would outdo the days that another device has counted since.
static void EndBrokenRows(ActiveAchievementsData& states) {
  for (auto& one : AvailableAchievements()) {
    const auto found = states.find(one.Id);
    if (found == states.end() || found->second.currentTier >= std::ssize(one.Tiers)) continue;
    auto& state = found->second;
    if (IsBrokenRow(one.Tiers[size_t(state.currentTier)].ProgressTrackingStrategy, state.trackingState))
      state.trackingState["trackingState"] = 0;
  }
}
void AchievementsDataManager::MergePlayFabData() {
  const auto text = PlayFabManager::GetUserDataByKey(ACHIEVEMENT_PLAYER_DATA_KEY);
  if (!text) return;
  ActiveAchievements cloud;
  for (auto& problem : FromText(*text, cloud, NamedForm)) LogError("{}: {}", ACHIEVEMENT_PLAYER_DATA_KEY, problem);
  EndBrokenRows(cloud.achievements);
  Record().Change([&](auto& mine) {
    EndBrokenRows(mine.achievements);
    mine.achievements = Merged(std::move(mine.achievements), cloud.achievements);
  });
}
void AchievementsDataManager::SynkPlayFabData() {
  const auto text = ToText(*Record(), NamedForm);
  auto& pushed = PlayerData::Of<PushedAchievements>().text;
  if (!PlayFabManager::IsClientLoggedIn() || text == pushed) return;
  pushed = text;
  PlayFabManager::SetUserData({{ACHIEVEMENT_PLAYER_DATA_KEY, text}}, [text](bool success) {
    if (success) return ServiceLogCommand::Instance().AddLog("Achievement Synk Complete", {});
    if (auto& mine = PlayerData::Of<PushedAchievements>().text; mine == text) mine.clear();
  });
}

namespace {
struct ChosenAchievements {
  std::string configId;
  std::vector<AchievementItemSpecification> list;
  void Fields(Archive& a) { a("configId", configId), a("list", list); }
};
}
static std::vector<AchievementItemSpecification> ListOf(const AchievementTestConfig& test,
                                                        const std::vector<AchievementItemSpecification>& all) {
  std::vector<AchievementItemSpecification> list;
  for (auto& id : test.AvailableAchievements)
    if (const auto one = std::ranges::find(all, id, &AchievementItemSpecification::Id); one != all.end())
      list.push_back(*one);
  return list;
}
const std::vector<AchievementItemSpecification>& AvailableAchievements() {
  static PlayerRecord<ChosenAchievements> chosen{"AchievementConfigIDLocal"};
  static const std::vector<AchievementItemSpecification> none;
  const auto id = VariableManager::Text(ABTestPredefinedVariable::AchievementConfigId);
  if (id.empty()) return none;
  const auto& config = PlayFabManager::TitleData().achievementConfig;
  const auto test = config->AchievementConfigs.find(id);
  if (!config)
    LogWarning("Achievement Playfab Config is Empty");
  else if (test == config->AchievementConfigs.end())
    LogWarning("Achievement Ab Test Config is Empty");
  else if (chosen->configId != id)
    chosen.Set({id, ListOf(test->second, config->Achievements)});
  return chosen->list;
}
}
