#include "goals/slots/ActionProgressManager.hpp"

#include "app/PlayerData.hpp"

namespace cribbage {
namespace {
struct LiveCounters {
  std::vector<Ptr<ActionProgression>> all;
};
bool HasProgressed(ActionProgression& counter, const GameNotificationMove& shown) {
  if (counter.IsFinished() || counter.lockProgress) return false;
  const int before = counter.Progress();
  counter.CheckProgress(shown);
  return counter.Progress() != before;
}
}

ActionProgressManager::ActionProgressManager() {
  NotificationManager::AddObserver(this, GameNotificationMove::MoveShown, [this](const Notification& notification) {
    if (const auto* shown = notification.Data<GameNotificationMove>()) NotificationListener(*shown);
  });
}
// Goals may come and go while they are told.
void ActionProgressManager::NotificationListener(const GameNotificationMove& shown) {
  const auto counters = PlayerData::Of<LiveCounters>().all;
  for (auto& counter : counters) {
    if (HasProgressed(*counter, shown)) NotificationManager::PostNotification({}, UPDATE_PROGRESS, counter);
    if (counter->IsFinished()) MarkForRemove(counter);
  }
}

Ptr<ActionProgression> ActionProgressManager::AddActionProgress(const ActionProgressData& apData, bool addToManager) {
  auto counter = ActionProgression::Create(apData);
  if (!counter)
    LogError("Data Error: Can't create instance of {}", apData.GetActionProgressClassName());
  else if (addToManager)
    PlayerData::Of<LiveCounters>().all.push_back(counter);
  return counter;
}
void ActionProgressManager::MarkForRemove(const Ptr<ActionProgression>& counter) {
  std::erase(PlayerData::Of<LiveCounters>().all, counter);
}
}
