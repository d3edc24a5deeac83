#pragma once
#include "app/records/ItemInstance.hpp"
#include "engine/living.hpp"
#include "engine/routine.hpp"
#include "store/club/ISubscriptionImpl.hpp"

namespace cribbage {
class SubscriptionOffer;

// Bought for a while: an item of the player's inventory, and its end.
class ManualSubscription : public ISubscriptionImpl, public engine::Living, public engine::RoutineOwner {
 public:
  static constexpr auto DIALOG_TYPE_ID = "SubscriptionPopup", FULLSCREEN_TYPE_ID = "SubscriptionFullscreen";
  void Init(Action actionOnCompleteInit) override;
  bool IsInitialized() const override { return isInitialized; }
  bool IsAnswered() const override { return isAnswered; }
  bool IsSubscriptionExpired() const override;
  bool WasResubscribeSale() const override;
  void SetWasResubscribeSale(bool value) override;
  engine::Object* TryGetOfferButton(engine::Object& parent) override;
  std::chrono::milliseconds SubscribeTimeLeft() const override;
  std::string SubscribeTimeLeftAsString() const override;
  void LoadItemInstance(bool isThisPurchase) override;
  void ShowOffer(Action onPurchase, Action onComplete, const std::string& source,
                 SubscriptionAssetName subscriptionAssetName) override;
  void ShowOfferAfterAd(Action onComplete, const std::string& source, const std::string& popupType) override;
  void ShowSubsriptionStatus() override;
  void CloseDialog() override;
  void ShowResubscribeOffer(Action onPurchase, Action onComplete) override;
  bool NeedHideSubscriptionStoreItem(const StoreItem& storeItem) const override;
  void ShowResubscribeOfferAfterSale(const std::string& offerId) override;
  bool CheckForActiveSale() const override;
  std::string GetType() const override { return "SubscriptionManual"; }

 private:
  ISubscriptionInfo Membership() const override;
  engine::Routine Load();
  void Take(const std::vector<ItemInstance>& inventory);
  engine::Routine FireNotificationWhenExpired();
  std::optional<ItemInstance> itemInstance;
  engine::Ref<SubscriptionOffer> offer;
  engine::RoutineHandle loading, watch;
  bool isInitialized = false, isAnswered = false;
  bool hasBought = false;  // and it hasn't been seen in the inventory yet
};
}
