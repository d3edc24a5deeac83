#pragma once
#include "engine/living.hpp"
#include "store/club/ISubscriptionImpl.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
// After some advertisements the game asks whether the player would rather have none. Two remote values say how and how
// often; without them it never does, and a member is never asked again.
class SubscriptionInterstitialShowManager : public engine::Living {
 public:
  static constexpr auto SUB_PROMO_AFTER_AD_FLAG = "SubPromoADDisabled", SUB_PROMO_AFTERAD_LOCATION_NAME = "AfterAD";
  SubscriptionInterstitialShowManager();
  const std::string& PopupTypeID() const { return _popupTypeId; }
  bool CanShowSubscriptionPopup() const;
  void UpdateShowData();
  static int SubscriptionAfterAdTotalShowedCount();

 private:
  void SetupDelayData() const;
  void ShowSubscriprionAdPopup();
  std::string _popupTypeId;
  std::vector<int> _frequencyArray;  // so many advertisements after the first, second, .. time; the last one repeats
};
}
