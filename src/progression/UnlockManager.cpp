#include "progression/UnlockManager.hpp"

#include <deque>

#include "app/LocalUserSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/PlayerRecord.hpp"
#include "app/logs/LogicLog.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "progression/LevelManager.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
static PlayerRecord<UnlockManager::Ids> displayed{"um_PreviouslyDisplayed"};

bool UnlockableItem::Available() const { return UnlockManager::IsAvailable(*this); }
bool UnlockableItem::Unlocked() const { return UnlockManager::IsUnlocked(*this); }

// Read once, as soon as the title data has it.
static std::vector<UnlockableItem>& UnlockTable() {
  static auto& table = *new std::vector<UnlockableItem>;
  if (!table.empty()) return table;
  const auto& tables = *PlayFabManager::TitleData().unlockItemsByLevel;
  const auto found = tables.find(VariableManager::GetVariable(ABTestPredefinedVariable::UnlockItemsByLevel, "Default"));
  if (found != tables.end()) table = found->second;
  return table;
}
const std::vector<UnlockableItem>& UnlockManager::unlockables() { return UnlockTable(); }
void UnlockManager::AddUnlockables(const UnlockableItem& item) { UnlockTable().push_back(item); }

static void RestoreUnlocks() {
  if (PlayFabDataStore::unlockedItemQueue().empty()) return;
  LogInfo("Restoring unlocks");
  PlayFabManager::ProcessUnlockQueue();
}
engine::Task<> UnlockManager::Initialize() {
  if (PlayFabManager::IsLoggedIn()) RestoreUnlocks();
  NotificationManager::AddObserver(this, PlayFabManager::OnClientLoginNotification, RestoreUnlocks);
  return engine::Finished();
}

static const UnlockableItem* FindUnlockable(UnlockType type) {
  const auto& all = UnlockManager::unlockables();
  const auto found = std::find_if(all.begin(), all.end(), [&](auto& item) { return item.ID == type; });
  return found == all.end() ? nullptr : &*found;
}
const UnlockableItem* UnlockManager::GetItem(UnlockType unlockType) {
  const auto* item = FindUnlockable(unlockType);
  if (!item) LogInfo("Could not find locked item for {}", Name(unlockType));
  return item;
}
bool UnlockManager::IsAvailable(UnlockType unlockType) {
  const auto* item = GetItem(unlockType);
  return item && IsAvailable(*item);
}
bool UnlockManager::IsAvailable(const UnlockableItem& item) {
  const int since = StatisticsManager::TotalGameCount() - LocalUserSettings::GamesPlayedAtLastUnlock.Get();
  return LevelManager::level() >= item.Level && since >= item.MinGames;
}
bool UnlockManager::IsUnlocked(UnlockType unlockType) {
  if (const auto* item = FindUnlockable(unlockType)) return IsUnlocked(*item);
  GamePlayLogCommand::Instance().AddLog(fmt::format("Cant unlockable item with name {} is null", Name(unlockType)));
  return false;
}
bool UnlockManager::IsUnlockedByID(const std::string& itemId) {
  const auto all = UnlockedItems();
  return std::find(all.begin(), all.end(), itemId) != all.end();
}
UnlockManager::Ids UnlockManager::UnlockedItems() { return PlayFabManager::UnlockedItems(); }

void UnlockManager::UnlockItem(const std::string& id, Completion handler) {
  PlayFabManager::UnlockItem(id, [=](bool success) {
    if (success) NotificationManager::PostNotification({}, ItemUnlockedNotification, id);
    if (handler) handler(success);
  });
}
void UnlockManager::UnlockItem(UnlockType unlockType) {
  if (const auto* item = FindUnlockable(unlockType)) return UnlockItem(*item, {});
  LogError("Unable to unlock {}", Name(unlockType));
}
void UnlockManager::UnlockItem(const UnlockableItem& unlockItem, Completion callback) {
  UnlockItem(unlockItem.Item, [type = unlockItem.ID, callback](bool success) {
    if (success && type != UnlockType::DailyGoal)
      LocalUserSettings::GamesPlayedAtLastUnlock.Set(StatisticsManager::TotalGameCount());
    if (callback) callback(success);
  });
}
int UnlockManager::LevelItemUnlocked(UnlockType unlockType) {
  const auto* item = GetItem(unlockType);
  return item ? item->Level : 0;
}
const UnlockableItem* UnlockManager::ItemReadyToUnlock(int) {
  const UnlockableItem* next = nullptr;
  for (auto& item : unlockables())
    if (item.ID != UnlockType::None && item.ID != UnlockType::DailyGoal && item.Available() && !item.Unlocked())
      if (!next || item.Level < next->Level) next = &item;
  return next;
}
std::vector<UnlockType> UnlockManager::ItemsUnlockedAtLevel(int level) {
  std::vector<UnlockType> types;
  for (auto& item : unlockables())
    if (item.Level == level) types.push_back(item.ID);
  return types;
}
UnlockManager::Ids UnlockManager::displayedItems() { return *displayed; }
void UnlockManager::SetDisplayedItems(const Ids& ids) { displayed.Set(ids); }

namespace {
struct QueueUnlockItemsRequest {
  UnlockManager::Ids ids;
  UnlockManager::Completion handler;
  UnlockManager::Request request;
};
struct UnlockRequests {
  std::deque<QueueUnlockItemsRequest> queue;
  bool isSending = false;
};
UnlockRequests& Requests() { return PlayerData::Of<UnlockRequests>(); }
}
static void SendNextRequest() {
  auto& requests = Requests();
  if (requests.queue.empty() || requests.isSending) return;
  requests.isSending = true;
  const auto next = std::move(requests.queue.front());
  requests.queue.pop_front();
  next.request(next.ids, [handler = next.handler](bool success) {
    if (handler) Guarded("an unlock's handler", [&] { handler(success); });
    Requests().isSending = false;
    SendNextRequest();
  });
}
void UnlockManager::SendUnclockRequest(const Ids& ids, Completion handler, Request requestMethod) {
  Requests().queue.push_back({ids, std::move(handler), std::move(requestMethod)});
  SendNextRequest();
}
}
