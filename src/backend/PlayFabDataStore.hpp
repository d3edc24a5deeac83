#pragma once
#include <set>

#include "app/records/DynamicStatisticsTracker.hpp"
#include "app/records/LeagueInfo.hpp"
#include "app/records/OnClientLoginResult.hpp"

namespace cribbage {
struct TitleData;
struct Session {
  Utc date{};
  void Fields(Archive& a);
};

class SessionInfo {
 public:
  int count = 0;  // as the back end knows; others wait in the queue
  std::optional<Utc> firstSession, lastSession;
  int experienceLevel = 1;
  int ExperiencePoints() const { return experiencePoints ^ cryptedValue; }
  void SetExperiencePoints(int points);
  void Fields(Archive& a);

 private:
  int experiencePoints = 0, cryptedValue = 0;  // masked: a search through memory or file must not find the points
};

// A script call that has taken what the queues held, until it is answered.
struct SentExchange {
  ExecuteCloudScriptRequest request;
  std::map<std::string, Json> settings;
  Statistics statistics, highScores;
  std::vector<Session> sessions;
  LeagueInfo league;
  bool IsOwed() const { return !request.RequestId.empty(); }
  void Fields(Archive& a);
};

// One use of an item that the back end was asked to take from the player.
struct AskedUse {
  std::string itemId, instance, number;
  bool isPaid = false;      // without an effect yet: the next use costs nothing
  bool isOnItsWay = false;  // asked for in this run of the program
  void Fields(Archive& a);
};

// What changed since the last save, by identity.
class DirtyObjects {
 public:
  void Mark(const void* object) { objects.insert(object); }
  bool Clear(const void* object) { return objects.erase(object) > 0; }
  bool Contains(const void* object) const { return objects.contains(object); }
  size_t Count() const { return objects.size(); }
  bool IsDirty() const { return !objects.empty(); }

 private:
  std::set<const void*> objects;
};

// This device's copy of what the back end knows of the player, and what it doesn't know yet. All of it belongs to one
// player: another one finds his own. Change a part in place, then mark it dirty.
class PlayFabDataStore {
 public:
  using Ids = std::vector<std::string>;
  using Values = std::map<std::string, Json>;

  static const TitleData& titleData();  // the same for all players
  static void SetTitleData(const TitleData& data);
  static const TitleData& DefaultTitleData();

  static UserData& userData();
  static std::optional<PlayerProfileModel>& playerProfile();
  static Values& settings();
  static Values& settingsQueue();
  static std::map<std::string, bool>& userFlags();
  static std::map<std::string, bool>& userFlagQueue();
  static SessionInfo& sessionInfo();
  static std::vector<Session>& sessionQueue();
  static Statistics& statistics();
  static Statistics& statisticsQueue();
  static Statistics& highScoreQueue();
  static std::map<std::string, DynamicStatisticsTracker>& dynamicStatistics();
  static SentExchange& sentExchange();
  static std::vector<AskedUse>& askedUses();
  static Ids& unlockedItemQueue();
  static Ids& unlockedItems();
  static Ids& challengeQueue();
  static Ids& completedChallenges();
  static LeagueInfo& leagueInfo();
  static std::map<std::string, int>& currencies();
  static Ids& PendingPurchasedItems();
  static Ids& PurchasedItems();
  static std::vector<ItemInstance>& inventory();
  static std::vector<ItemInstance>& offers();
  static std::vector<CatalogItem>& offersCatalog();
  static std::vector<CatalogItem>& achievementCatalog();
  static Ids& PlayerTags();

  static void SetUserData(UserData data);
  static void SetPlayerProfile(std::optional<PlayerProfileModel> profile);
  static void SetLeagueInfo(LeagueInfo info);
  static void SetInventory(std::vector<ItemInstance> items);  // written at once, as are the tags
  static void SetPlayerTags(Ids tags);

  static const ItemInstance* InventoryItemForId(const std::string& itemId);
  static void RemoveInventoryItem(const std::string& itemId);
  static void AddInventoryItems(const std::vector<ItemInstance>& items);

  static void SetDefaultCatalog(std::vector<CatalogItem> items);
  static const std::vector<CatalogItem>* defaultCatalog();  // null until it was loaded
  static bool DefaultCatalogTableLoaded();
  static const CatalogItem* GetItemFromDefaultCatalog(const std::string& itemId);

  template <class T>
  static void MarkDirty(const T& part) {
    dirtyObjects().Mark(&part);
  }
  static DirtyObjects& dirtyObjects();
  static bool Save();  // false when there was nothing to write

  // Whose data it is; nobody's before the first login. Takes over what nobody's queues hold.
  static std::string Owner();
  static void BelongTo(const std::string& playFabId);
};
}
