#pragma once
#include <functional>

#include "app/ItemTypes.hpp"
#include "app/records/PlayfabStore.hpp"
#include "base/counted.hpp"
#include "engine/routine.hpp"

namespace cribbage {
struct StorePlayFabDataModel {
  StoreItem storeItem;
  CatalogItem catalogItem;
};
using StoreModels = std::vector<StorePlayFabDataModel>;

// Fetches one store for a screen: its items that may be shown, each with its catalogue item. Or says that the game is
// offline.
class StoreLoader : public Counted {
 public:
  using LoadCallback = std::function<void(const StoreModels& items, std::function<void()> completion)>;
  explicit StoreLoader(double timeDelayForExpireLoad = 10) : timeDelayForExpireLoad(timeDelayForExpireLoad) {}
  // The completion goes to the screen; without one it is called here.
  void LoadStoreCanvas(const std::string& storeIdentifier, LoadCallback loadCallback, std::function<void()> completion,
                       bool extendable);

 private:
  engine::Routine Load(Ptr<StoreLoader> self);
  bool CheckForExtended(const StoreModels& items);
  LoadCallback loadCallback;
  std::function<void()> completionHandler;
  double timeDelayForExpireLoad;
  std::string storeIdentifier;
  bool extendable = false;
};

struct BundleStoreExpandedMethods {
  static std::vector<StoreItem> GetBestStoreItems(const PlayfabStore& store);  // one of each segment
  static bool CheckOnUnlockStore(const std::vector<UnlockType>& types);
  static bool IsConsised(const PlayfabStore& store);
};
}
