#include "goals/OneUsePurchase.hpp"

#include "app/PlayerData.hpp"
#include "app/SoundManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "store/PurchaseManager.hpp"

namespace cribbage {
namespace {
struct Buying {
  bool isUnderWay = false;
};
using Used = std::function<void(const std::string& error)>;

void Use(const OneUsePurchase& purchase, const Used& done) {
  PlayFabManager::ConsumeItem(purchase.itemId, [=](const std::string& error) {
    if (!error.empty()) return done(error);
    if (purchase.work())
      SoundManager::PlaySound("purchaseWithCoins");
    else
      PlayFabManager::GiveBackUse(purchase.itemId);
    done({});
  });
}
void Buy(const OneUsePurchase& purchase, const PurchaseManager::Handler& bought) {
  if (purchase.storeId.empty())
    return PurchaseManager::Purchase(purchase.itemId, purchase.source, purchase.trigger, bought);
  PlayFabManager::GetStore(purchase.storeId, [=](const PlayfabStore* store) {
    for (auto& item : store ? store->items() : std::vector<StoreItem>())
      if (item.ItemId == purchase.itemId)
        return PurchaseManager::Purchase(purchase.storeId, item, purchase.source, purchase.trigger, bought);
    bought(PurchaseResult::NotConnected());
  });
}
}

void OneUsePurchase::Start() const {
  if (std::exchange(PlayerData::Of<Buying>().isUnderWay, true)) return handler({});
  const Used done = [tell = handler](const std::string& error) {
    PlayerData::Of<Buying>().isUnderWay = false;
    tell(error);
  };
  if (PlayFabManager::GetItemBalance(itemId) > 0) return Use(*this, done);
  Buy(*this, [purchase = *this, done](const PurchaseResult& result) {
    result.isSuccess() ? Use(purchase, done) : done(result.ErrorMessage);
  });
}
}
