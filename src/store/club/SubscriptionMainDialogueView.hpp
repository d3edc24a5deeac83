#pragma once
#include "store/club/SubscriptionOffers.hpp"

namespace cribbage {
namespace Subscriptions::View {
ENUMERATION(SubscriptionType, Basic, Intermediate)
ENUMERATION(SubscriptionStatus, Active, Inactive, Trial)
}

// The invitation as it looks to a certain kind of player, whatever kind of player is looking.
class SubscriptionMainDialogueView : public SubscriptionOffer {
 public:
  using Type = Subscriptions::View::SubscriptionType;
  using Status = Subscriptions::View::SubscriptionStatus;
  static void Show(Type type, Status status, const std::string& source, std::function<void()> onComplete);

  Ref<Tap> privacyPolicyButton, termsOfUseButton;
  Ref<Object> inactiveStatusPromo, trialStatusPromo;
  Ref<Label> textFree2, small;
  FIELDS(SubscriptionOffer, Optional(privacyPolicyButton), Optional(termsOfUseButton), Optional(inactiveStatusPromo),
         Optional(trialStatusPromo), Optional(textFree2), Optional(small))

 protected:
  void SetupView() override;
  void OnClickSubscribeButton() override;

 private:
  Type type{};
  Status status{};
  std::string source;
};
}
