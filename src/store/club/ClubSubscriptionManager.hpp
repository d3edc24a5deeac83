#pragma once
#include <optional>

#include "app/NotificationName.hpp"
#include "app/records/ItemInstance.hpp"
#include "engine/task.hpp"
#include "store/club/BenefitModifyData.hpp"
#include "store/club/ISubscriptionImpl.hpp"

namespace cribbage {
// The premium club. All that is answered here is about the player who is logged in; before his club is set up there is
// none: Notifications::SubscriptionUpdated tells when to ask again.
class ClubSubscriptionManager {
 public:
  using Action = std::function<void()>;
  static constexpr NotificationName SubscriptionWasBuyed{"LumoraWasBuyed"};
  static constexpr auto LegacyLobbyPromoCardId = "legacyLobbySubscriptionsPromo";
  static inline bool haslistIdSubscriptions = false;  // the platform's store was asked for its products
  static inline bool IsOfferSaleRequestSend = false;  // a sale is on its way: no other invitation meanwhile
  static engine::Task<> Initialize();                 // waits for a moment only
  static ISubscriptionImpl* GetSubscriptionImpl();    // null before the set-up
  static std::optional<ISubscriptionInfo> Info();     // the same
  static bool IsInitialized();
  static const CatalogItem* TheCatalogItem();  // what is sold; null when nothing is
  static const std::string& CatalogItemId();
  static Subscriptions::SubscriptionType playerSubscrType();

  // What members have.
  static void CheckBenefitModifier(BenefitModifyData& modifyData);
  template <class Request>
  static bool HasBenefit() {  // HasBenefit<ExpBoostModifyData>(): he is a member, and it belongs to the club
    Request request;
    CheckBenefitModifier(request);
    return request.BenefitActivated();
  }
  static bool BenefitControllerActivated();
  static bool CheckOnBenefitInSubscription(EnumSubscriptionBenefit benefitID);  // member or not
  static bool IsBasicSubscriptionType();
  static bool CheckNoAdsBenefitsModifier();

  // Whom the club is offered, and when.
  static bool SubscriptionTestActive() { return !CatalogItemId().empty(); }
  static bool SubscriptionsAvailable();
  static bool SubscriptionPromoActive();
  static bool IsSubscriptionsActivated();
  static bool IsDialogueAlreadyShown();
  static bool PromoDurationActive();
  static bool CheckPromoOnDuration();
  static bool CheckOnBannerShowing();                             // counts as a showing
  static bool ShowsBannerFor(EnumSubscriptionBenefit benefitID);  // a small one, where members have that benefit
  static void ActivateSubscriptions();
  static void ActivateAfterFirstAd();

  // In the shop.
  static bool CheckCatalogItemOnSubscription(const CatalogItem& item);
  static bool NeedHideSubscriptionStoreItem(const StoreItem& item);
  static bool IsProductIDTrueSubscription(const std::string& id);
  static bool IsProductIDManualSubscription(const std::string& id);

  // Sales are special offers.
  static bool CheckForActiveSale();
  static std::optional<ItemInstance> GetActiveSaleInstance();
  static void ForceConsumeSaleOffer();
  static const std::string& SubscriptionSaleOfferID();
  static const std::string& ReSubscriptionSaleOfferID();
  static std::string GetGrantedSubscriptionOfferID(const std::string& offerMain);

  static void ShowOffer(Action onPurchase = {});
  static void ShowSubscriptionDialogue(Action onComplete, const std::string& source);
  static void ShowSubscriptionDialogueAfterAD(Action onComplete, const std::string& source,
                                              const std::string& popupType);
  static void PurchaseSubscribe(Action onSuccess, const std::string& typeSub);
  static void SetLocation(const std::string& source);  // where the last invitation was shown
};

struct SubscriptionUtils {
  static constexpr auto TRUE_SUBSCRIPTION_CATALOG_ITEM_TAG = "TrueSubscription",
                        MANUAL_SUBSCRIPTION_CATALOG_ITEM_TAG = "SubscriptionManual";
  static bool IsTrueSubscriptionItem(const CatalogItem& item) {
    return item.HasTag(TRUE_SUBSCRIPTION_CATALOG_ITEM_TAG);
  }
  static bool IsManualSubscriptionItem(const CatalogItem& item) {
    return item.HasTag(MANUAL_SUBSCRIPTION_CATALOG_ITEM_TAG);
  }
  static std::chrono::seconds UsagePeriod(const CatalogItem& item);  // until it ends; 0 for what doesn't
  static bool IsSubscriptionItem(const CatalogItem& item) {
    return IsTrueSubscriptionItem(item) || IsManualSubscriptionItem(item);
  }
};
}
