#pragma once
#include "app/NotificationName.hpp"
#include "engine/living.hpp"
#include "engine/routine.hpp"
#include "store/club/ISubscriptionImpl.hpp"

// When the club is advertised.
namespace cribbage {
struct SubscriptionTriggerController {
  // From the first advertisement on, and for members always.
  static bool IsSubscriptionsActivated(const ISubscriptionInfo& info);
  static bool FirstAdShown();
  static bool IsDialogueAlreadyShown();
  static void SetDialogueShown();
};

// Once for each player his lobby makes room for the club, for a day.
class SubscriptionPromoDurationController : public engine::Living, public engine::RoutineOwner {
 public:
  static constexpr NotificationName PromoDurationEndEvent{"PromoDurationEndEvent"};
  void Activate();
  bool ShowedEarlier() const;
  bool ShowPromo() const;
  void FinishPromo();

 private:
  engine::Routine WatchEnd();
};

// The small banners come every few times only.
struct LumoraBannerPeriodController {
  static bool CheckOnShow();  // counts
  static void ActivateBanner();
};
}
