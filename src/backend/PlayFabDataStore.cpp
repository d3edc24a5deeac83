#include "backend/PlayFabDataStore.hpp"

#include <unordered_map>

#include "app/JoinedRecord.hpp"
#include "app/NotificationManager.hpp"
#include "app/PlayerData.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/guid.hpp"
#include "services/backend/backend.hpp"

namespace cribbage {
void Session::Fields(Archive& a) { a("date", date); }
void SentExchange::Fields(Archive& a) {
  a("request", request), a("settings", settings), a("statistics", statistics), a("highScores", highScores);
  a("sessions", sessions), a("league", league);
}
void AskedUse::Fields(Archive& a) {
  a("itemId", itemId), a("instance", instance), a("number", number), a("isPaid", isPaid);
}

using engine::Preferences;

void SessionInfo::SetExperiencePoints(int points) {
  cryptedValue = int(std::hash<std::string>()(NewGuid()) & 0x7fffffff);
  experiencePoints = points ^ cryptedValue;
}
void SessionInfo::Fields(Archive& a) {
  a("count", count), a("firstSession", firstSession), a("lastSession", lastSession);
  a("experienceLevel", experienceLevel), a("experiencePoints", experiencePoints), a("cryptedValue", cryptedValue);
}

namespace {
// A part of the cache: read from its preference at first use, and written back when it is dirty.
template <class T>
struct Part {
  const char* key;
  JoinedRecord::Join join = nullptr;
  T value{};
  bool loaded = false;
  T& Get() {
    if (std::exchange(loaded, true)) return value;
    const auto text = Preferences::Text(PlayerData::KeyOf(key));
    if (text.empty()) return value;
    T stored{};
    if (const auto problems = FromText(text, stored); problems.empty())
      value = std::move(stored);
    else
      LogError("{} can't be read: {}", key, problems.front());
    return value;
  }
  void Write() { Preferences::Set(PlayerData::KeyOf(key), ToText(value)); }
};

using Value = JoinedRecord::Value;
template <class T>
T Read(const Value& value) {
  T read{};
  FromText(std::get<std::string>(value), read);
  return read;
}
// Only one can be under way. What the other has taken still stands in its queues.
Value Owed(const Value& own, const Value& other) { return Read<SentExchange>(own).IsOwed() ? own : other; }
// As when he has played on two phones.
Value MoreExperienced(const Value& own, const Value& other) {
  auto mine = Read<SessionInfo>(own);
  const auto more = Read<SessionInfo>(other);
  const auto experience = [](auto& info) { return std::pair(info.experienceLevel, info.ExperiencePoints()); };
  if (experience(more) <= experience(mine)) return own;
  mine.experienceLevel = more.experienceLevel, mine.SetExperiencePoints(more.ExperiencePoints());
  return ToText(mine);
}

struct Cache {
  using Ids = PlayFabDataStore::Ids;
  using Values = PlayFabDataStore::Values;
  Part<Values> settings{"pfm:settings"};
  Part<UserData> userData{"pfm:userData"};
  Part<std::optional<PlayerProfileModel>> playerProfile{"pfm:playerProfile"};
  Part<Values> settingsQueue{"pfm:settingsQueue"};
  Part<SentExchange> sentExchange{"pfm:sentExchange", Owed};
  Part<std::vector<AskedUse>> askedUses{"pfm:askedUses", JoinedRecord::Sum};
  Part<std::map<std::string, bool>> userFlags{"pfm:userFlags"}, userFlagQueue{"pfm:userFlagQueue"};
  Part<SessionInfo> sessionInfo{"pfm:sessionInfo", MoreExperienced};
  Part<std::vector<Session>> sessionQueue{"pfm:sessionQueue", JoinedRecord::Sum};
  Part<Statistics> statisticsQueue{"pfm:statisticsQueue", JoinedRecord::Sum},
      highScoreQueue{"pfm:highScoreQueue", JoinedRecord::Highest}, statistics{"pfm:statistics"};
  Part<std::map<std::string, DynamicStatisticsTracker>> dynamicStatistics{"pfm:dynamicStatistics"};
  Part<Ids> unlockedItemQueue{"pfm:pendingUnlocks", JoinedRecord::Sum}, unlockedItems{"pfm:unlockedItems"},
      challengeQueue{"pfm:challengeQueue", JoinedRecord::Sum}, completedChallenges{"pfm:completedChallenges"};
  Part<LeagueInfo> leagueInfo{"pfm:leagueInfo"};
  Part<std::map<std::string, int>> currencies{"pfm:currencies"};
  Part<Ids> PendingPurchasedItems{"pfm:pendingPurchases"}, PurchasedItems{"pfm:purchases"};
  Part<std::vector<ItemInstance>> offers{"pfm:offers"};
  Part<std::vector<CatalogItem>> offersCatalog{"pfm:offersCatalog"};
  Part<std::vector<ItemInstance>> inventory{"pfm:inventory"};
  Part<std::vector<CatalogItem>> achievementCatalog{"pfm:achievementCatalog"};
  Part<Ids> PlayerTags{"pfm:tags"};
  DirtyObjects dirty;

  template <class F>
  void EachSaved(F each) {
    each(settings), each(userData), each(playerProfile), each(settingsQueue);
    each(sentExchange), each(askedUses);
    each(userFlags), each(userFlagQueue), each(sessionInfo), each(sessionQueue), each(statisticsQueue);
    each(highScoreQueue), each(statistics), each(dynamicStatistics), each(unlockedItemQueue), each(unlockedItems);
    each(challengeQueue), each(completedChallenges), each(leagueInfo), each(currencies), each(PendingPurchasedItems);
    each(PurchasedItems), each(offers), each(offersCatalog), each(inventory), each(achievementCatalog);
  }
};
Cache& Mine() { return PlayerData::Of<Cache>(); }
const bool areJoined = [] {
  Cache().EachSaved([](auto& part) {
    if (part.join) JoinedRecord(part.key, part.join);
  });
  return true;
}();

// The same for every player, and for the whole process.
struct Shared {
  std::optional<TitleData> titleData;
  std::optional<std::vector<CatalogItem>> defaultCatalog;
  std::unordered_map<std::string, const CatalogItem*> defaultCatalogLookupTable;
};
Shared& Ours() {
  static auto& shared = *new Shared;
  return shared;
}
}

#define PART(Type, name) \
  Type& PlayFabDataStore::name() { return Mine().name.Get(); }
PART(UserData, userData)
PART(std::optional<PlayerProfileModel>, playerProfile)
PART(PlayFabDataStore::Values, settings)
PART(PlayFabDataStore::Values, settingsQueue)
using CachedFlags = std::map<std::string, bool>;
PART(CachedFlags, userFlags)
PART(CachedFlags, userFlagQueue)
PART(SessionInfo, sessionInfo)
PART(std::vector<Session>, sessionQueue)
PART(Statistics, statistics)
PART(Statistics, statisticsQueue)
PART(Statistics, highScoreQueue)
using CachedTrackers = std::map<std::string, DynamicStatisticsTracker>;
PART(CachedTrackers, dynamicStatistics)
PART(SentExchange, sentExchange)
PART(std::vector<AskedUse>, askedUses)
PART(PlayFabDataStore::Ids, unlockedItemQueue)
PART(PlayFabDataStore::Ids, unlockedItems)
PART(PlayFabDataStore::Ids, challengeQueue)
PART(PlayFabDataStore::Ids, completedChallenges)
PART(LeagueInfo, leagueInfo)
using CachedBalances = std::map<std::string, int>;
PART(CachedBalances, currencies)
PART(PlayFabDataStore::Ids, PendingPurchasedItems)
PART(PlayFabDataStore::Ids, PurchasedItems)
PART(std::vector<ItemInstance>, inventory)
PART(std::vector<ItemInstance>, offers)
PART(std::vector<CatalogItem>, offersCatalog)
PART(std::vector<CatalogItem>, achievementCatalog)
PART(PlayFabDataStore::Ids, PlayerTags)
#undef PART

void PlayFabDataStore::SetUserData(UserData data) {
  userData() = std::move(data);
  MarkDirty(userData());
}
void PlayFabDataStore::SetPlayerProfile(std::optional<PlayerProfileModel> profile) {
  playerProfile() = std::move(profile);
  if (playerProfile()) MarkDirty(playerProfile());
}
void PlayFabDataStore::SetLeagueInfo(LeagueInfo info) {
  leagueInfo() = std::move(info);
  MarkDirty(leagueInfo());
}
void PlayFabDataStore::SetInventory(std::vector<ItemInstance> items) {
  inventory() = std::move(items);
  Mine().inventory.Write();
}
void PlayFabDataStore::SetPlayerTags(Ids tags) {
  PlayerTags() = std::move(tags);
  Mine().PlayerTags.Write();
}

const ItemInstance* PlayFabDataStore::InventoryItemForId(const std::string& itemId) {
  const auto& items = inventory();
  const auto found = std::find_if(items.begin(), items.end(), [&](auto& item) { return item.ItemId == itemId; });
  return found == items.end() ? nullptr : &*found;
}
void PlayFabDataStore::RemoveInventoryItem(const std::string& itemId) {
  auto items = inventory();
  const auto found = std::find_if(items.begin(), items.end(), [&](auto& item) { return item.ItemId == itemId; });
  if (found != items.end()) items.erase(found);
  SetInventory(std::move(items));
}
void PlayFabDataStore::AddInventoryItems(const std::vector<ItemInstance>& items) {
  auto all = inventory();
  for (auto& added : items) {
    const auto found = std::find_if(all.begin(), all.end(), [&](auto& item) { return item.ItemId == added.ItemId; });
    if (found == all.end())
      all.push_back(added);
    else
      found->RemainingUses = added.RemainingUses;
  }
  SetInventory(std::move(all));
}

void PlayFabDataStore::SetDefaultCatalog(std::vector<CatalogItem> items) {
  auto& ours = Ours();
  ours.defaultCatalog = std::move(items);
  ours.defaultCatalogLookupTable.clear();
  for (auto& item : *ours.defaultCatalog) ours.defaultCatalogLookupTable[item.ItemId] = &item;
}
const std::vector<CatalogItem>* PlayFabDataStore::defaultCatalog() {
  auto& catalog = Ours().defaultCatalog;
  return catalog ? &*catalog : nullptr;
}
bool PlayFabDataStore::DefaultCatalogTableLoaded() { return !Ours().defaultCatalogLookupTable.empty(); }
const CatalogItem* PlayFabDataStore::GetItemFromDefaultCatalog(const std::string& itemId) {
  const auto& table = Ours().defaultCatalogLookupTable;
  const auto found = table.find(itemId);
  return found == table.end() ? nullptr : found->second;
}

DirtyObjects& PlayFabDataStore::dirtyObjects() { return Mine().dirty; }
bool PlayFabDataStore::Save() {
  auto& mine = Mine();
  if (!mine.dirty.IsDirty()) return false;
  mine.EachSaved([&](auto& part) {
    if (mine.dirty.Contains(&part.value)) part.Write();
  });
  mine.dirty = {};
  return true;
}

std::string PlayFabDataStore::Owner() { return PlayerData::Owner(); }
void PlayFabDataStore::BelongTo(const std::string& playFabId) {
  if (Owner() != playFabId) Save();  // what wasn't sent yet waits until he comes back
  PlayerData::BelongTo(playFabId);
}

const TitleData& PlayFabDataStore::DefaultTitleData() {
  static const TitleData& data = *new TitleData([] {
    LogInfo("Getting default title data");
    return TitleData(services::ShippedTitleData());
  }());
  return data;
}
constexpr auto kTitleData = "pfm:titleData";
static TitleData LoadTitleData() {
  LogInfo("Getting stored title data");
  const auto& shipped = PlayFabDataStore::DefaultTitleData();
  const auto text = Preferences::Text(kTitleData);
  TitleData stored;
  if (text.empty()) return shipped;
  if (const auto problems = FromText(text, stored); !problems.empty()) {
    LogError("{} can't be read: {}", kTitleData, problems.front());
    return shipped;
  }
  return shipped.version > stored.version ? shipped : TitleData::OverrideEmptyKeysWithFallbackData(stored, shipped);
}
const TitleData& PlayFabDataStore::titleData() {
  auto& kept = Ours().titleData;
  if (kept) return *kept;
  try {
    kept = LoadTitleData();
  } catch (const std::exception& error) {
    LogError("Could not load title data: {}", error.what());
    static const TitleData none;
    return none;
  }
  NotificationManager::PostNotification(PlayFabManager::TitleDataUpdatedNotification);
  return *kept;
}
void PlayFabDataStore::SetTitleData(const TitleData& data) {
  Ours().titleData = TitleData::OverrideEmptyKeysWithFallbackData(data, DefaultTitleData());
  Preferences::Set(kTitleData, ToText(data));
  NotificationManager::PostNotification(PlayFabManager::TitleDataUpdatedNotification);
}
}
