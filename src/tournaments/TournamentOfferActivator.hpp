#pragma once
#include "app/NotificationName.hpp"
#include "app/Singletons.hpp"
#include "app/records/ItemInstance.hpp"

namespace cribbage {
ENUMERATION(TournamentOfferState, None, Activated, Deactivated, Skipped)

// Decides when a player who could join the tournament is offered the tournament pack.
class TournamentOfferActivator : public SingleToneClass<TournamentOfferActivator>, public engine::Living {
 public:
  static constexpr NotificationName TournamentOfferActivatedEvent{"TournamentOfferActivated"};  // data: the Utc
  static constexpr auto OfferTypeKey = "offerType", TournamentOfferTypeKey = "TournamentOffer",
                        TournamentOfferStorageKey = "TournamentStorage";

  void Init();  // by the offer that is granted on the notification above
  std::optional<ItemInstance> ActiveOfferContent;
  bool ShouldShowOfferDialogAfterLeaderboard = false;
  bool IsTournamentOfferActive() const;
  bool IsOnBoardingOfferShown() const;
  void SetIsOnBoardingOfferShown(bool value);
  bool IsPlayerCanBeJoinedToTournament() const;
  bool IsTournamentNeedToBeDeactivated();
  bool IsTournamentOfferShouldPassedByCooldown() const;
  void SetTestLastOfferData(int days);  // for testers
  void DeactivateOffer();
  void UpdateOfferState();

 private:
  void UpdateActiveOfferItemInstance();
  void CheckStateInner();
  void CheckForActivation();
  void ActivateOffer();
  void SetState(TournamentOfferState state);
  bool _isTournamentOfferEnabled = false, isReady = false;
  std::vector<int> _offerGrantCooldownList{0};
};
}
