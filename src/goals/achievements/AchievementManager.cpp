#include "goals/achievements/AchievementManager.hpp"

#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PlayerData.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "goals/achievements/AchievementsDataManager.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/LevelManager.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
using Reached = AchievementsDataManager;

engine::Task<> AchievementManager::Initialize() {
  Instance = this;
  const auto on = [this](NotificationName name, auto heard) { NotificationManager::AddObserver(this, name, heard); };
  on(PlayerData::ReplacedNotification, [this] { activeAchievementItems.clear(), changed.clear(); });
  on(Notifications::ACHIEVEMENT_UPDATE, &AchievementManager::Keep);
  on(LevelManager::LevelUpdatedNotificaton, &AchievementManager::CheckAchievementUnlock);
  on(LeagueManager::LeagueUP, &AchievementManager::CheckAchievementUnlock);
  on(PlayFabManager::SyncCompletedNotification, [] { Reached::SynkPlayFabData(); });
  on(Notifications::ApplicationPauseState, [](const Notification& paused) {
    if (const bool* isPaused = paused.Data<bool>(); isPaused && *isPaused) Reached::SynkPlayFabData();
  });
  if (PlayFabManager::IsClientLoggedIn()) StartRoutine(LoadAchieveData());
  AwaitLogin();
  return engine::Finished();
}
// Each login may bring another player, or what this one has reached elsewhere.
void AchievementManager::AwaitLogin() {
  login = PlayFabManager::onLogin.Subscribe([this] {
    StartRoutine(LoadAchieveData());
    AwaitLogin();
  });
}
engine::Routine AchievementManager::LoadAchieveData() {
  co_await engine::NextFrame();  // the badges, which start right after, hear of each item
  co_await engine::Until(VariableManager::AreKnown);
  InitializeAchieveData();
}
static void TakeUp(ActiveAchievementItem& item) {
  const auto* state = Reached::GetAchievementStateDataByID(item.AchieveID());
  item.Begin(state ? *state : AchivementStateData());
}
void AchievementManager::InitializeAchieveData() {
  KeepChanged();
  activeAchievementItems.clear();
  Reached::MergePlayFabData();
  for (auto& specification : AvailableAchievements()) {
    auto item = New<ActiveAchievementItem>(specification);
    activeAchievementItems.push_back(item);
    if (!item->FitsPlayer()) continue;
    TakeUp(*item);
    NotificationManager::PostNotification(this, Notifications::ACHIEVEMENT_INITIALIZE, item);
  }
  if (activeAchievementItems.empty()) ServiceLogCommand::Instance().AddLog("Achievement unavalible with configID");
}

const AchievementManager::Items& AchievementManager::ActiveAchievementItems() {
  static const Items none;
  return Instance ? Instance->activeAchievementItems : none;
}
ActiveAchievementItem* AchievementManager::Find(const std::string& id) {
  for (auto& item : ActiveAchievementItems())
    if (item->AchieveID() == id) return item.get();
  return nullptr;
}
bool AchievementManager::HasAchievementData() { return !Reached::Data().empty(); }
int AchievementManager::StarsCollected() { return StatisticsManager::AchievementStarsCount(); }

// What everybody can do from the start, or nearly, isn't announced.
void AchievementManager::CheckAchievementUnlock() {
  for (auto& item : Items(activeAchievementItems)) {
    if (item->IsUnclocked() || !item->FitsPlayer()) continue;
    const bool isNew = item->AchievementItemSpecification().UnlockRequirements.MinExpLevel > 2 &&
                       !Reached::GetAchievementStateDataByID(item->AchieveID());
    TakeUp(*item);
    if (isNew) NotificationManager::PostNotification(this, Notifications::ACHIEVEMENT_NEW, item);
  }
}

// One move can change several; all are written together.
void AchievementManager::Keep(const Notification& notification) {
  const auto* item = notification.Data<ActiveAchievementItem>();
  if (!item) return;
  if (changed.empty()) StartRoutine(KeepAtTheEndOfTheFrame());
  changed.insert(item->AchieveID());
}
engine::Routine AchievementManager::KeepAtTheEndOfTheFrame() {
  co_await engine::EndOfFrame();
  KeepChanged();
}
void AchievementManager::KeepChanged() {
  ActiveAchievementsData states;
  for (auto& id : std::exchange(changed, {}))
    if (const auto* item = Find(id)) states[id] = item->State();
  if (!states.empty()) Reached::Keep(states);
}

void AchievementManager::Claimed(const std::string& id, int tier, bool isFirst) {
  if (isFirst) StatisticsManager::IncrementAchievementStars(1);
  PlayFabDataStore::Save();  // star and tier are on the disk together, or neither
  const auto* state = Reached::GetAchievementStateDataByID(id);
  if ((state ? state->currentTier : 0) != tier) return;
  const AchivementStateData next{.currentTier = tier + 1};
  Reached::Keep({{id, next}});
  if (auto* item = Find(id); item && item->IsUnclocked()) {
    item->Begin(next);
    Reached::Keep({{id, item->State()}});
    NotificationManager::PostNotification({}, Notifications::ACHIEVEMENT_UPDATE, item);
  }
  Reached::SynkPlayFabData();
}
}
