/*
 * Loads a store in a routine: it fetches the store, picks the best item of each segment, asks for
 * their catalogue items and hands the finished models to the screen's callback. A second pass
 * follows when the store gives way to the larger one. A load that ends without models calls the
 * completion itself and shows the offline dialog. Answers go into shared records, so a late one
 * still has a place to write to.
 */
#include "store/ui/StoreLoader.hpp"

#include "backend/PlayFabManager.hpp"
#include "cloud/variables/Experiments.hpp"
#include "engine/time.hpp"
#include "offers/ActiveOfferProvider.hpp"
#include "progression/UnlockManager.hpp"
#include "store/NoAdsManager.hpp"
#include "store/StoreItemCustomDataManager.hpp"
#include "store/StoreManager.hpp"
#include "store/club/ClubSubscriptionManager.hpp"
#include "store/ui/StoreCanvas.hpp"
#include "ui/InfoDialog.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
using Custom = StoreItemCustomDataManager;

void StoreLoader::LoadStoreCanvas(const std::string& identifier, LoadCallback callback,
                                  std::function<void()> completion, bool mayExtend) {
  // The routine reads these members while it runs, so a loader serves one load at a time.
  storeIdentifier = identifier;
  loadCallback = std::move(callback);
  completionHandler = std::move(completion);
  extendable = mayExtend;
  // The counted pointer keeps the loader alive until the routine ends, even if the caller lets go
  // of it.
  engine::SharedHost().StartRoutine(Load(this));
}

namespace {
struct FetchedStore {
  // Kept apart from the store, so an answer without a store ends the wait at once and not at the
  // time limit.
  bool isAnswered = false;
  std::optional<PlayfabStore> store;
};
// Catalogue items that were asked for, in the store's order.
struct FetchedItems {
  // One slot for each requested item, so answers in any order keep the store's order. A slot stays
  // empty when its item is hidden, unknown or turned down by the subscription check.
  std::vector<std::optional<StorePlayFabDataModel>> found;
  size_t open = 0;
  bool hasHidden = false;
};
}
static bool IsShown(const StoreItem& item) {
  return !NoAdsManager::CheckForHideNoAdsStoreItem(item) &&
         !ClubSubscriptionManager::NeedHideSubscriptionStoreItem(item) && Custom::CheckItemVersion(item);
}
static std::shared_ptr<FetchedStore> Fetch(const std::string& identifier) {
  auto fetched = std::make_shared<FetchedStore>();
  PlayFabManager::GetStore(identifier, [fetched](const PlayfabStore* store) {
    fetched->isAnswered = true;
    if (store) fetched->store = *store;
  });
  return fetched;
}
static std::shared_ptr<FetchedItems> Fetch(const std::vector<StoreItem>& items) {
  auto fetched = std::make_shared<FetchedItems>();
  fetched->found.resize(items.size());
  for (size_t i = 0; i < items.size(); ++i) {
    if (!IsShown(items[i])) {
      fetched->hasHidden = true;
      continue;
    }
    // Counted before the request, so an answer given within the call itself cannot take the
    // unsigned count below zero.
    ++fetched->open;
    PlayFabManager::GetDefaultCatalogItem(items[i], [fetched, i](const StoreItem& item, const CatalogItem* known) {
      --fetched->open;
      if (known && ClubSubscriptionManager::CheckCatalogItemOnSubscription(*known)) fetched->found[i] = {item, *known};
    });
  }
  return fetched;
}

engine::Routine StoreLoader::Load(Ptr<StoreLoader> self) {
  const auto overlay = ActivityOverlay::Show();
  StoreModels models;
  do {
    // One limit covers both waits of a pass: with 10 seconds, a store that arrives after 4 leaves
    // 6 for its items. A second pass gets a new limit.
    const double end = engine::TheClock().Real() + timeDelayForExpireLoad;
    const auto isOver = [end] { return engine::TheClock().Real() >= end; };
    // If the second pass fails, the models of the first must not be shown in its place.
    models.clear();
    const auto fetched = Fetch(storeIdentifier);
    co_await engine::Until([=] { return fetched->isAnswered || isOver(); });
    if (!fetched->store) break;
    LogInfo("Store {} loaded with {} items", storeIdentifier, fetched->store->items().size());
    const auto items = Fetch(BundleStoreExpandedMethods::GetBestStoreItems(*fetched->store));
    // What is hidden may change once the platform's store is there.
    const auto isReady = [=] { return !items->open && (!items->hasHidden || StoreManager::IsStoreAvailable()); };
    co_await engine::Until([=] { return isReady() || isOver(); });
    // All or nothing: one answer still open at the limit fails the load, even if the other items
    // have arrived.
    if (!isReady()) break;
    for (auto& model : items->found)
      if (model) models.push_back(std::move(*model));
  } while (!models.empty() && CheckForExtended(models));

  if (overlay) overlay->Dismiss();
  // Both are taken out of the members before they are called, so a callback can start a new load
  // here without its handlers being wiped.
  const auto show = std::exchange(loadCallback, {});
  auto completion = std::exchange(completionHandler, {});
  if (!models.empty()) {
    Guarded("store screen", [&] { show(models, std::move(completion)); });
    co_return;
  }
  if (completion) Guarded("store", completion);
  InfoDialog::ShowFeatureOffline("StoreButton", "!PlayFabManager.IsSafeToMakeRequest");
}

// A main store without bundles gives way to the larger one, unless offers stand in it.
bool StoreLoader::CheckForExtended(const StoreModels& items) {
  // The extended state also ends the loop: once it is set, the next pass stops here, so there are
  // at most two.
  if (!ABTestExpandedBundleStore::CheckOnABTest() || StoreCanvas::isExtendedState || !extendable) return false;
  if (std::any_of(items.begin(), items.end(), [](auto& one) { return one.catalogItem.HasTag("Bundle"); })) return false;
  const auto offers = ActiveOfferProvider::GetAvailableOffers();
  // A single offer that is the no-ads one does not hold back the larger store.
  if (!offers.empty() && (offers.size() > 1 || !NoAdsManager::CheckNoAdsID(offers.front().ItemId))) return false;
  StoreCanvas::isExtendedState = true;
  storeIdentifier = ABTestExpandedBundleStore::ExpandedStoreID();
  return true;
}

bool BundleStoreExpandedMethods::CheckOnUnlockStore(const std::vector<UnlockType>& types) {
  return std::all_of(types.begin(), types.end(), [](UnlockType type) { return UnlockManager::IsUnlocked(type); });
}
std::vector<StoreItem> BundleStoreExpandedMethods::GetBestStoreItems(const PlayfabStore& store) {
  std::vector<StoreItem> best;
  for (auto& item : store.items()) {
    const auto segment = Custom::Segment(item);
    // Items without a segment do not compete with each other; they get in only through the no-ads
    // exception.
    if (segment.empty()) {
      if (NoAdsManager::CheckForNoAdsException(item)) best.push_back(item);
      continue;
    }
    const auto needed = Custom::WhichItemTypesMustBeUnlocked(item);
    const auto held =
        std::find_if(best.begin(), best.end(), [&](auto& other) { return Custom::Segment(other) == segment; });
    if (held == best.end()) {
      // Among unlocked items of a segment, the one with the most requirements wins. With items
      // needing 0, 1 and 2 unlocks and only the last still locked, the second replaces the first
      // and takes its place in the list. On a tie the earlier one stays.
      if (CheckOnUnlockStore(needed)) best.push_back(item);
    } else if (needed.size() > Custom::WhichItemTypesMustBeUnlocked(*held).size() && CheckOnUnlockStore(needed))
      *held = item;
  }
  return best;
}
bool BundleStoreExpandedMethods::IsConsised(const PlayfabStore& store) {
  if (!ABTestExpandedBundleStore::CheckOnABTest()) return false;
  static auto& known = *new std::map<std::string, bool>;
  const auto [entry, isNew] = known.try_emplace(store.storeId());
  // The first look at a store id settles its answer for the rest of the run; custom data that is
  // no object leaves it false.
  if (isNew && store.CustomData().is_object()) entry->second = store.CustomData().value("condensed", false);
  return entry->second;
}
}
