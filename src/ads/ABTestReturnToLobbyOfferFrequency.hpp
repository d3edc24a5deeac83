#pragma once
#include <memory>

#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "base/event.hpp"

namespace cribbage {
class RVOfferController;

// How often a reward is offered for a video, as an experiment: at the start, and after so many games.
class ABTestReturnToLobbyOfferFrequency : public IInitializableService {
 public:
  static constexpr NotificationName GameFinishEvent{"GameFinishEvent"};  // a table was left, or another game begun
  ABTestReturnToLobbyOfferFrequency();
  ~ABTestReturnToLobbyOfferFrequency() override;
  engine::Task<> Initialize() override;

  static bool CanShowOffer();
  static void ShowOffer();  // it is being shown
  static void AcceptSuccess();
  static void AcceptDecline();

 private:
  void UserLoginHandler();
  std::unique_ptr<RVOfferController> _rvOfferController;
  Subscription firstUpdate;
};
}
