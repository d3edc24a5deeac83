#include "backend/PlayFabStores.hpp"

#include "app/AppSettings.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/Singletons.hpp"
#include "app/logs/EventLogs.hpp"
#include "backend/PlayFabShared.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "store/QuickStoreConfig.hpp"

namespace cribbage {
std::map<std::string, PlayfabStore>& PlayFabStores::StoreCache() {
  static auto& stores = *new std::map<std::string, PlayfabStore>;
  return stores;
}

void PlayFabStores::GetStoreItems(const std::string& storeId, PlayFabHandler<GetStoreItemsResult> handler) {
  CallWhenLoggedIn("GetStoreItems", Json{{"StoreId", storeId}}, std::move(handler));
}
void PlayFabStores::GetStore(const std::string& storeIdentifier, StoreHandler handler) {
  auto& cache = StoreCache();
  if (const auto found = cache.find(storeIdentifier); found != cache.end()) return handler(&found->second);
  GetStoreItems(storeIdentifier, [=](const GetStoreItemsResult* result, const PlayFabError* error) {
    if (error) {
      LogUtils::Log("Store Id = " + storeIdentifier + "  GetStore: " + error->ErrorMessage, "red");
      return handler(nullptr);
    }
    handler(&(StoreCache()[storeIdentifier] = PlayfabStore(*result)));
  });
}

static engine::Routine CollectStores(std::vector<std::string> identifiers,
                                     std::function<void(const std::vector<PlayfabStore>&)> handler) {
  std::vector<PlayfabStore> stores;
  for (auto& identifier : identifiers) {
    auto answer = std::make_shared<std::optional<std::optional<PlayfabStore>>>();
    PlayFabStores::GetStore(
        identifier, [answer](const PlayfabStore* store) { *answer = store ? std::optional(*store) : std::nullopt; });
    co_await engine::Until([answer] { return answer->has_value(); });
    if (**answer) stores.push_back(***answer);
  }
  handler(stores);
}
void PlayFabStores::GetStores(const std::vector<std::string>& storeIdentifiers,
                              std::function<void(const std::vector<PlayfabStore>&)> handler) {
  CoroutineHelper::Instance().StartRoutine(CollectStores(storeIdentifiers, std::move(handler)));
}

// The stores that are opened in the middle of a game should be there at once.
static std::vector<std::string> QuickStores() {
  const auto& config = QuickStoreConfig::Get();
  std::vector<std::string> ids;
  for (auto& store : config.prefabs) ids.push_back(store.storeIdLookupVariable);
  const auto own =
      VariableManager::GetVariable(ABTestPredefinedVariable::LowBallanceQuickStoreID, std::string("Default"));
  if (own.empty() || own.find("Default") != own.npos) return ids;
  for (auto type : {PowerupType::GoldenHand, PowerupType::Undo, PowerupType::PointDoubler})
    if (const auto* store = config.ConfigForStore(type)) ids.push_back(store->storeIdLookupVariable + "." + own);
  return ids;
}
void PlayFabStores::StartCachePlayFabStores() {
  Guarded("quick stores", [] { GetStores(QuickStores(), [](auto&) {}); });  // each is kept as it comes
}

static std::string ProductAddress(const std::string& store, const std::string& catalog, const std::string& item) {
  return fmt::format("{}/OpenGraphProduct/{}/{}/{}/{}", AppSettings::Text("backendAddress"),
                     LocalUserSettings::lastPlayFabTitleId.Get().value_or(""), store, catalog, item);
}
std::string PlayFabStores::GetFacebookPurchaseItemURL(const CatalogItem& item) {
  return ProductAddress("none", item.CatalogVersion, item.ItemId);
}
std::string PlayFabStores::GetFacebookPurchaseItemURL(const PlayfabStore& store, const StoreItem& item) {
  return ProductAddress(store.storeId(), store.catalogVersion(), item.ItemId);
}
}
