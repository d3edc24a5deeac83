#include "goals/TaskCounter.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PlayerData.hpp"

namespace cribbage {
void TaskCounter::Observe(const CountedTask& task) {
  const auto on = [this](NotificationName name, auto heard) { NotificationManager::AddObserver(this, name, heard); };
  NotificationManager::RemoveObserver(this);
  if (task.type == "AvoidMug" && !task.Has("scope", "game")) return LogError("Invalid scope for AvoidMug challenge");
  on(PlayerData::ReplacedNotification, [this] { NotificationManager::RemoveObserver(this); });
  if (task.type == "PowerUp")
    return on(Notifications::PowerupUsed, [this](const Notification& used) {
      const auto running = Task();
      const auto* name = used.Data<std::string>();
      if (running && name && CountsPowerup(*running, *name)) Add(1);
    });
  on(GameNotificationMove::MoveShown, [this](const Notification& notification) {
    if (const auto* shown = notification.Data<GameNotificationMove>()) OnMove(*shown);
  });
  if (task.type == "ScoreAction" && task.Has("scope", "singleGame"))
    on(Notifications::NewGameCreatedNotification, [this] { Reset(); });
}
void TaskCounter::OnMove(const GameNotificationMove& shown) {
  const Ptr<TaskCounter> self(this);  // completing it may be the end of it
  const auto task = Task();
  if (!task || !CountsIn(*shown.gameBoard)) return;
  if (task->Matches(*shown.gameBoard) && shown.gameBoard->IsGameOver()) ++gameCount;
  const auto made = ProgressOf(*task, shown);
  if (made.added > 0) Add(made.added);
  if (made.resets) Reset();
}
}
