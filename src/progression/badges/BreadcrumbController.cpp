#include "progression/badges/BreadcrumbController.hpp"

#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PlayerRecord.hpp"
#include "app/logs/LogicLog.hpp"
#include "goals/ActiveChallenge.hpp"
#include "goals/ActiveDailyGoal.hpp"
#include "goals/achievements/ActiveAchievementItem.hpp"
#include "progression/profile/PlayerProfileManager.hpp"

namespace cribbage {
using enum BredcrumbEventType;

// What outlives a restart; all else is told again by its feature.
using SavedIds = std::map<BredcrumbEventType, BreadcrumbController::Ids>;
static PlayerRecord<SavedIds> saved{BreadcrumbController::playerPrefasSaveDataKey.data()};
namespace {
struct Badges {
  SavedIds lists = *saved;
};
}
std::map<BredcrumbEventType, BreadcrumbController::Ids>& BreadcrumbController::breadcrumbTrackingList() {
  return PlayerData::Of<Badges>().lists;
}

Event<>& BreadcrumbController::OnUpdateBredcrumbCount() {
  static auto& event = *new Event<>;
  return event;
}
bool BreadcrumbController::BreadcrumbAvalible() { return PlayerProfileManager::HudConfig().BreadcrumbsEnabled; }

template <class T>
static const T& DataOf(const Notification& notification) {
  if (const auto* data = notification.Data<T>()) return *data;
  throw std::invalid_argument(notification.name + " came with other data than expected");
}

engine::Task<> BreadcrumbController::Initialize() {
  const auto on = [this](NotificationName name, auto tell) { NotificationManager::AddObserver(this, name, tell); };
  on(Notifications::ChallengeUpdated, OnChallenge);
  // The next one may begin without charging.
  on(Notifications::ChallengeCollected, [] { RemoveBreadcrumbValue(ChallengeComplete, activChallengeId); });
  on(Notifications::DailyGoalUpdated, OnDailyGoal);
  on(Notifications::DailyGoalCompleted, OnDailyGoal);
  on(Notifications::ChallengesDialogOpened, [] { RemoveBreadcrumbValue(ChallengeNew, activeDailyGoalId); });
  on(Notifications::ACHIEVEMENT_INITIALIZE, OnAchievement);
  on(Notifications::ACHIEVEMENT_UPDATE, OnAchievement);
  on(Notifications::ACHIEVEMENT_NEW,
     [](const Notification& n) { AddBreadcrumbValue(NewAchieveItem, DataOf<ActiveAchievementItem>(n).AchieveID()); });
  struct Item {
    NotificationName name;
    Type type;
    bool isNew;
  };
  for (auto& [name, type, isNew] : {Item{Notifications::ACHIEVEMENT_REMOVE_NEW, NewAchieveItem, false},
                                    {Notifications::NEW_AVATAR_ITEM_GRANTED, NewAvatarItem, true},
                                    {Notifications::NEW_AVATAR_ITEM_REMOVED, NewAvatarItem, false},
                                    {Notifications::NEW_FRAME_ITEM_GRANTED, NewFrameItem, true},
                                    {Notifications::NEW_FRAME_ITEM_REMOVED, NewFrameItem, false}})
    on(name, [type = type, isNew = isNew](const Notification& n) {
      const auto* id = n.Data<std::string>();
      Set(type, id ? *id : "", isNew);
    });
  on(AppController::PlayerChangedNotification, [] { OnUpdateBredcrumbCount().Raise(); });
  return engine::Finished();
}

void BreadcrumbController::OnChallenge(const Notification& notification) {
  switch (DataOf<ActiveChallenge>(notification).state) {
    case ChallengeState::Charging: return Set(ChallengeComplete, activChallengeId, false);
    case ChallengeState::Available: return Set(ChallengeNew, activChallengeId, true);
    case ChallengeState::Started: return Set(ChallengeNew, activChallengeId, false);
    case ChallengeState::Completed: return Set(ChallengeComplete, activChallengeId, true);
    case ChallengeState::Initialized:
    case ChallengeState::Collected: return;
  }
}
void BreadcrumbController::OnDailyGoal(const Notification& notification) {
  const auto& goal = DataOf<ActiveDailyGoal>(notification);
  if (goal.state == GoalState::Started && goal.counter == 0) Set(ChallengeNew, activeDailyGoalId, true);
  if (goal.state == GoalState::Completed) Set(ChallengeComplete, activeDailyGoalId, true);
  if (goal.state == GoalState::Collected) Set(ChallengeComplete, activeDailyGoalId, false);
}
void BreadcrumbController::OnAchievement(const Notification& notification) {
  const auto& item = DataOf<ActiveAchievementItem>(notification);
  Set(ActionAchieve, item.AchieveID(), item.IsCompleted() && !item.IsFinished());
}

int BreadcrumbController::BreadcrumbCountByType(const std::vector<Type>& types) {
  size_t count = 0;
  for (auto type : types) count += breadcrumbTrackingList()[type].size();
  return int(std::min<size_t>(count, minValueForShow));
}
bool BreadcrumbController::BreadcrumbAvailableByTypeAndId(Type type, std::string_view eventID) {
  const auto& ids = breadcrumbTrackingList()[type];
  return std::find(ids.begin(), ids.end(), eventID) != ids.end();
}
void BreadcrumbController::AddBreadcrumbValue(Type type, std::string_view id) {
  if (!BreadcrumbAvailableByTypeAndId(type, id)) breadcrumbTrackingList()[type].emplace_back(id);
  UpdateBreadcrumbCount(type);
}
void BreadcrumbController::RemoveBreadcrumbValue(Type type, std::string_view id) {
  std::erase(breadcrumbTrackingList()[type], id);
  UpdateBreadcrumbCount(type);
}
void BreadcrumbController::UpdateBreadcrumbCount(Type type) {
  SaveBreadcrumbDictionary(type);
  OnUpdateBredcrumbCount().Raise();
}

void BreadcrumbController::SaveBreadcrumbDictionary(Type type) {
  if (type != NewAchieveItem && type != NewAvatarItem) return;
  const auto& ids = breadcrumbTrackingList()[type];
  saved.Change([&](SavedIds& lists) { lists[type] = ids; });
  ServiceLogCommand::Instance().AddLog("SetLocalBeadcrumbData NewAchieveItemKey", Json(ids));
}
}
