#include "store/ui/StoreButton.hpp"

#include "app/LocalUserSettings.hpp"
#include "app/SystemInfoManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "services/backend/backend.hpp"
#include "store/PurchaseManager.hpp"
#include "store/UIStoreManager.hpp"
#include "ui/InfoDialog.hpp"

namespace cribbage {
REGISTER(StoreButton)
REGISTER(RestorePurchaiseButton)

void StoreButton::FirstFrame() {
  Owner().Get<Tap>()->clicked = [this] { OpenStore(); };
  if (auto* more = Owner().Find("More"); more && !services::HasStoresAndNetworks()) more->SetActive(false);
}
void StoreButton::OpenStore() {
  if (!PlayFabManager::IsSafeToMakeRequest())
    return InfoDialog::ShowFeatureOffline("StoreButton", "!PlayFabManager.IsSafeToMakeRequest");
  auto& tap = *Owner().Get<Tap>();
  tap.interactable = false;
  const auto completion = [self = Ref(tap)] {
    PopupManager::PostEndShowPopupNotification();
    if (self) self->interactable = true;
  };
  if (isCallWithPopupManager)
    PopupManager::ShowPopupWithClosePreviosly(UIStoreManager::ShowMainStore(completion));
  else
    UIStoreManager::ShowMainStoreCanvas(completion);
}

void RestorePurchaiseButton::FirstFrame() {
  const bool isRestored = LocalUserSettings::IsPurchaseRestored();
  LogInfo("RESTORE PURCHAISE STATE {}", isRestored ? "True" : "False");
  if (!SystemInfoManager::IsBuildIOS() || isRestored) return Owner().SetActive(false);
  Owner().Get<Tap>()->clicked = [] { PurchaseManager::RestorePurchase(); };
}
}
