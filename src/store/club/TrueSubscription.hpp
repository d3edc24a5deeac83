#pragma once
#include "engine/living.hpp"
#include "engine/routine.hpp"
#include "services/store/platform_store.hpp"
#include "store/club/ISubscriptionImpl.hpp"

namespace cribbage {
class SubscriptionOffer;

// Renewed by the phone's store, which knows who is a member.
class TrueSubscription : public ISubscriptionImpl, public engine::Living, public engine::RoutineOwner {
 public:
  static constexpr auto keyIsFirstSub = "subscriptionsBuy";  // a flag of the account: it has had its free days
  void Init(Action actionOnCompleteInit) override { _actionOnCompleteInit = std::move(actionOnCompleteInit); }
  bool IsInitialized() const override { return _isInitialized; }
  bool IsAnswered() const override { return _isInitialized; }
  bool IsSubscriptionExpired() const override { return Membership().IsExpired; }
  void LoadItemInstance(bool isThisPurchase) override;
  void ShowOffer(Action onPurchase, Action onComplete, const std::string& source,
                 SubscriptionAssetName subscriptionAssetName) override;
  void ShowOfferAfterAd(Action onComplete, const std::string& source, const std::string& popupType) override;
  void ShowSubsriptionStatus() override;
  void CloseDialog() override;
  void ShowResubscribeOffer(Action onPurchase, Action onComplete) override;
  bool NeedHideSubscriptionStoreItem(const StoreItem& storeItem) const override;
  std::string GetType() const override { return "TrueSubscription"; }

 private:
  ISubscriptionInfo Membership() const override;
  engine::Routine Load(bool isThisPurchase);
  std::optional<services::RenewingProduct> state;  // as the store said last
  engine::Ref<SubscriptionOffer> offer;
  engine::RoutineHandle loading;
  Action _actionOnCompleteInit;
  bool _isInitialized = false;
};
}
