#include "ads/FreeStoreManager.hpp"
#include "app/notifications/LocalNotificationManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "debug/CommonDataView.hpp"
#include "debug/DialogPage.hpp"
#include "engine/preferences.hpp"
#include "goals/rewards/CollectRewardCanvas.hpp"
#include "progression/PerkManager.hpp"
#include "progression/ui/GoldenHandUnlockedDialog.hpp"
#include "progression/ui/UnlockDialog.hpp"
#include "store/UIStoreManager.hpp"
#include "store/ui/PurchaseSuccessDialog.hpp"
#include "store/ui/QuickStoreDialog.hpp"

namespace cribbage {
using engine::Preferences;

// All stores on demand, and what they are made of.
class DebugConsoleStoresTab : public DialogPage {
 public:
  static constexpr auto keyCustomCatalogVersion = "kv:catalogversionCustom",
                        gameFinishCountForNoAds = "kv:catalogversionCustom";
  static std::string GetCustomCatalogID(const std::string& defaultCatalog);
  static int GetCurentCountForNoads(int defaultCount);

  void PushRegister() {
    LocalNotificationManager::Register([](bool) {});
  }
  void SendTestNotification() { PlayFabManager::SendTestNotification(); }
  void ClearPerks();
  void SetCatalogID() { Preferences::Set(keyCustomCatalogVersion, custonstoreCatalogId->Text()); }
  void RemoveCatalodId() { Preferences::Delete(keyCustomCatalogVersion); }
  void SetGameFinishCount() { Preferences::Set(gameFinishCountForNoAds, countforfinishgamenoads->Number()); }
  void RemovCountNoAds() { Preferences::Delete(gameFinishCountForNoAds); }

  engine::View cacheStoreButton;
  Ref<DebugInputField> custonstoreCatalogId, countforfinishgamenoads;
  Ref<Object> storeCacheParent;
  Ref<DropDown> powerUpLowBalanveStore;
  FIELDS(TabPanel, cacheStoreButton, custonstoreCatalogId, countforfinishgamenoads, storeCacheParent,
         powerUpLowBalanveStore, &DebugConsoleStoresTab::PushRegister, &DebugConsoleStoresTab::SendTestNotification,
         &DebugConsoleStoresTab::ClearPerks, &DebugConsoleStoresTab::SetCatalogID,
         &DebugConsoleStoresTab::RemoveCatalodId, &DebugConsoleStoresTab::SetGameFinishCount,
         &DebugConsoleStoresTab::RemovCountNoAds)

 protected:
  void Created() override;
  void FirstFrame() override { SetCacheStoresData(); }

 private:
  void BindScreens();
  void SetCacheStoresData();
  static void ShowStoreInfo(const PlayfabStore& store);
  PowerupType powerupType = PowerupType::DiscardHint;
};
REGISTER(DebugConsoleStoresTab)

std::string DebugConsoleStoresTab::GetCustomCatalogID(const std::string& defaultCatalog) {
  const auto kept = Preferences::Text(keyCustomCatalogVersion);
  return kept.empty() ? defaultCatalog : kept;
}
int DebugConsoleStoresTab::GetCurentCountForNoads(int defaultCount) {
  return Preferences::Int(gameFinishCountForNoAds, defaultCount);
}

void DebugConsoleStoresTab::BindScreens() {
  const auto unlock = [](UnlockType type) { return [type] { UnlockDialog::Show(type, {}); }; };
  const auto pack = [](QuickStoreType type) { return [type] { QuickStoreDialog::ShowStore(type, {}); }; };
  const auto bought = [](const char* art, QuickStoreType type) {
    return [art, type] { PurchaseSuccessDialog::Show(art, type, 10, {}); };
  };
  const auto coins = [](const char* message) {
    return [message] { PopupManager::ShowPopup(UIStoreManager::ShowQuickStore("Debug", message)); };
  };
  Opens("ShowQuickStore", coins(""));
  Opens("ShowQuickStore_200", coins("You need 200 coins"));
  Opens("ShowGoldenHandStore", pack(QuickStoreType::GoldenHand));
  Opens("ShowQuickStorePointDoubler", pack(QuickStoreType::PointDoubler));
  Opens("ShowQuickStoreUndo", pack(QuickStoreType::Undo));
  Opens("ShowLowBallanceQuickStore", [this] { QuickStoreDialog::ShowLowBallance(powerupType); });
  Opens("ShowPurchaseSuccessUndo", bought("UndoCrateIcon", QuickStoreType::Undo));
  Opens("ShowPurchaseSuccessPointDoubler", bought("PointDoublerCrateIcon", QuickStoreType::PointDoubler));
  Opens("ShowFreeStore", [] { PopupManager::ShowPopup(FreeStoreManager::ShowFreeStore()); });
  Opens("ShowUnlockDailyGoal", unlock(UnlockType::DailyGoal));
  Opens("ShowUnlockPointDoubler", unlock(UnlockType::PointDoubler));
  Opens("ShowUnlockUndo", unlock(UnlockType::Undo));
  Opens("ShowUnlockGoldenHand", [] { GoldenHandUnlockedDialog::Show({}, true); });
  Opens("Collect10Coins", [] { CollectRewardCanvas::Show(New<CoinReward>(10), {}); });
}
void DebugConsoleStoresTab::Created() {
  TabPanel::Created();
  BindScreens();
  std::vector<std::string> types;
  for (int i = 0; i < 6; ++i)
    types.push_back(Name(PowerupType(i)).empty() ? std::to_string(i) : std::string(Name(PowerupType(i))));
  powerUpLowBalanveStore->SetOptions(types, int(powerupType));
  powerUpLowBalanveStore->changed = [this](int chosen) { powerupType = PowerupType(chosen); };
  custonstoreCatalogId->SetText(GetCustomCatalogID(""));
  countforfinishgamenoads->SetText(std::to_string(GetCurentCountForNoads(10)));
}

void DebugConsoleStoresTab::ClearPerks() {
  for (auto& active : PerkManager::ActiveList(PerkManager::ActivePerks()))
    if (const auto* perk = active->Perk()) PerkManager::ForceExpire(*perk);
}
void DebugConsoleStoresTab::SetCacheStoresData() {
  for (auto& [id, store] : PlayFabManager::StoreCache())
    AddKey(
        *storeCacheParent, store.storeId(), [store = store] { ShowStoreInfo(store); }, cacheStoreButton.name);
}
void DebugConsoleStoresTab::ShowStoreInfo(const PlayfabStore& store) {
  GetStoreItemsResult data{store.storeId(), store.catalogVersion(), store.items(), store.CustomData()};
  CommonDataView::Show(ToText(data, IndentedForm));
}
}
