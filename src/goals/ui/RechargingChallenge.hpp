#pragma once
#include "goals/ui/ChallengeController.hpp"
#include "ui/widgets/CountdownTimer.hpp"

namespace cribbage {
// A task that is still to come. A challenge can come at once, for coins or a video.
class RechargingChallenge : public ChallengeController {
 public:
  static constexpr auto NEXT_CHALLENGE_COUNT = "rc:challengesRemaining";
  static int nextChallengeCount();
  static bool canShowAd();

  Ref<CountdownTimer> countdownTimer;
  Ref<Label> regularPrice;
  Ref<Button> purchaseButton, watchVideoButton;
  Ref<Object> _subscriptionPromoParent, _subscriptionActiveParent;
  engine::Color subscriptionFontColor;
  FIELDS(ChallengeController, countdownTimer, Optional(regularPrice), Optional(purchaseButton),
         Optional(watchVideoButton), Optional(_subscriptionPromoParent), Optional(_subscriptionActiveParent),
         subscriptionFontColor)
  void ShowTime();
  void RefreshVideoButton();
  void CompleteRecharge();
  void WatchAds();
  void CheckSubscription();

 protected:
  void LoadChallenge() override { ShowTime(); }
  void Enabled() override { ShowTime(); }
  void FirstFrame() override;
  void Destroyed() override;

 private:
  engine::Routine ExplainFreeStart();
  bool videoIsActive = false, videoAccepted = false;
};
}
