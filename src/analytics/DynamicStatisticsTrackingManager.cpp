#include "analytics/DynamicStatisticsTrackingManager.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PurchaseNotices.hpp"
#include "app/records/CatalogItem.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "core/rules/GameBoard.hpp"
#include "progression/PowerupManager.hpp"

namespace cribbage {
using Manager = DynamicStatisticsTrackingManager;

// After a change of account there is none yet.
static Manager::Trackers& TrackersOfPlayer() {
  auto& trackers = PlayFabDataStore::dynamicStatistics();
  trackers.try_emplace(Manager::ALL_TIME);
  return trackers;
}
static Manager::Trackers& ChangedTrackers() {
  PlayFabDataStore::MarkDirty(TrackersOfPlayer());
  return TrackersOfPlayer();
}
template <class F>
static void ChangeAll(F change) {
  for (auto& [name, tracker] : ChangedTrackers()) change(tracker);
}

void Manager::ActivateTracker(const std::string& trackerName) { ChangedTrackers()[trackerName] = {}; }
const DynamicStatisticsTracker* Manager::GetTracker(const std::string& trackerName, bool fallbackToAllTime) {
  const auto& trackers = TrackersOfPlayer();
  const auto found = trackers.find(trackerName);
  if (found != trackers.end()) return &found->second;
  return fallbackToAllTime ? &trackers.at(ALL_TIME) : nullptr;
}
void Manager::RemoveTracker(const std::string& trackerName) { ChangedTrackers().erase(trackerName); }
const Manager::Trackers& Manager::ActiveTrackers() { return TrackersOfPlayer(); }

static void CountPowerup(const std::string& name) {
  PowerupType type{};
  const bool wasLast = TryParse(name, PowerupType::None, type) && PowerupManager::GetBalance(type) == 0;
  ChangeAll([=](auto& tracker) { ++tracker.PowerUpsUsed, tracker.PowerUpsZeroBalanceCount += wasLast; });
}
static void CountCoins(const CatalogItem& item) {
  const auto price = item.VirtualCurrencyPrices.find("CN");
  if (price == item.VirtualCurrencyPrices.end()) return;
  ChangeAll([&](auto& tracker) {
    tracker.CoinsSpent += price->second;
    tracker.LastPurchaseWithCoinsUTC = engine::TheClock().UtcNow();
  });
}
void Manager::Observe() {
  static auto& observer = *new engine::Living;
  using Note = const Notification&;
  NotificationManager::AddObserver(&observer, Notifications::PowerupUsed, [](Note note) {
    if (const auto* name = note.Data<std::string>()) CountPowerup(*name);
  });
  NotificationManager::AddObserver(&observer, Notifications::GameEnded, [](Note note) {
    const auto* board = note.Data<GameBoard>();
    if (board) ChangeAll([&](auto& tracker) { tracker.GameTimePassed += board->ElapsedTime; });
  });
  On(&observer, PurchaseCompleted, [](const CatalogItem& item) { CountCoins(item); });
}
}
