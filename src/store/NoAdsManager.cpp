#include "store/NoAdsManager.hpp"

#include "app/AppController.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "offers/ActiveOfferProvider.hpp"
#include "store/club/ClubSubscriptionManager.hpp"

namespace cribbage {
using Store = PlayFabDataStore;
namespace {
struct NoAdsProducts {
  std::string regular = "kv.removeads", sale = "offer.kv.removeads.sale.0299";
  NoAdsProducts() {
    const auto& configurations = *PlayFabManager::TitleData().noAdsProductConfig;
    const auto found = configurations.find(VariableManager::Text(ABTestPredefinedVariable::NoAdsProductConfigId));
    if (found == configurations.end()) return;
    const auto take = [&](const char* key, std::string& id) {
      if (const auto entry = found->second.find(key); entry != found->second.end()) id = entry->second;
    };
    take("iap", regular), take("sale", sale);
    LogInfo("{}", sale);
  }
};
const NoAdsProducts& TheNoAdsProducts() {
  static const NoAdsProducts products;
  return products;
}
}
const std::string& NoAdsManager::NoAdsIAPPurchaseID() { return TheNoAdsProducts().regular; }
const std::string& NoAdsManager::NoAdsOfferSaleID() { return TheNoAdsProducts().sale; }

bool NoAdsManager::CheckNoadsPurchase(const std::string& itemId) {
  if (!CheckNoAdsID(itemId)) return false;
  NoAdsPurchased();
  return true;
}
void NoAdsManager::NoAdsPurchased() {
  LocalUserSettings::SetIsNoAdsPurchased(true);
  Store::PurchasedItems().push_back(NoAdsIAPPurchaseID());
  Store::MarkDirty(Store::PurchasedItems());
  NotificationManager::PostNotification(Notifications::NoADSPurchased);
  LogInfo("NO ADS PURCHASED");
}

bool NoAdsManager::HasRemoveAdsSale() {
  const auto offers = ActiveOfferProvider::GetAvailableOffers();
  return std::any_of(offers.begin(), offers.end(), [](auto& offer) { return CheckNoAdsID(offer.ItemId); });
}
bool NoAdsManager::CheckForHideNoAdsStoreItem(const StoreItem& item) {
  return CheckNoAdsID(item.ItemId) &&
         (HasRemoveAdsSale() || AppController::AdsDisable() || ClubSubscriptionManager::SubscriptionTestActive());
}
bool NoAdsManager::CheckForNoAdsException(const StoreItem& item) {
  return !CheckNoAdsID(item.ItemId) || CheckNoAdsIAPItem(item.ItemId);
}
const ItemInstance* NoAdsManager::GetNoAdsSaleOfferItemInstance() {
  const auto& offers = PlayFabManager::Offers();
  const auto found = std::find_if(offers.begin(), offers.end(), [](auto& o) { return CheckNoAdsID(o.ItemId); });
  return found == offers.end() ? nullptr : &*found;
}
}
