#include "goals/ui/ChallengePurchase.hpp"

#include "app/PlayerData.hpp"
#include "app/SoundManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "goals/ChallengeManager.hpp"
#include "store/PurchaseManager.hpp"

namespace cribbage {
namespace {
struct Buying {
  bool isUnderWay = false;
};
using Used = std::function<void(const std::string& error)>;

void Use(const ChallengePurchase& purchase, const Ptr<ActiveChallenge>& challenge, const Used& done) {
  PlayFabManager::ConsumeItem(purchase.itemId, [=](const std::string& error) {
    if (!error.empty()) return done(error);
    if (ChallengeManager::ActiveChallenge() == challenge && purchase.work(*challenge))
      SoundManager::PlaySound("purchaseWithCoins");
    else
      PlayFabManager::GiveBackUse(purchase.itemId);
    done({});
  });
}
void Buy(const ChallengePurchase& purchase, const PurchaseManager::Handler& bought) {
  constexpr auto kSource = "MainMenu";
  if (purchase.storeId.empty()) return PurchaseManager::Purchase(purchase.itemId, kSource, purchase.trigger, bought);
  PlayFabManager::GetStore(purchase.storeId, [=](const PlayfabStore* store) {
    for (auto& item : store ? store->items() : std::vector<StoreItem>())
      if (item.ItemId == purchase.itemId)
        return PurchaseManager::Purchase(purchase.storeId, item, kSource, purchase.trigger, bought);
    bought(PurchaseResult::NotConnected());
  });
}
}

void ChallengePurchase::Start(const Ptr<ActiveChallenge>& challenge) const {
  if (std::exchange(PlayerData::Of<Buying>().isUnderWay, true)) return handler({});
  const Used done = [tell = handler](const std::string& error) {
    PlayerData::Of<Buying>().isUnderWay = false;
    tell(error);
  };
  if (PlayFabManager::GetItemBalance(itemId) > 0) return Use(*this, challenge, done);
  Buy(*this, [purchase = *this, challenge, done](const PurchaseResult& result) {
    result.isSuccess() ? Use(purchase, challenge, done) : done(result.ErrorMessage);
  });
}
}
