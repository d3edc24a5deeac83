#include "tournaments/TournamentOfferActivator.hpp"

// FIXME: no tournament pack yet.
namespace cribbage {
void TournamentOfferActivator::Init() {}
bool TournamentOfferActivator::IsTournamentOfferActive() const { return false; }
bool TournamentOfferActivator::IsOnBoardingOfferShown() const { return false; }
void TournamentOfferActivator::SetIsOnBoardingOfferShown(bool) {}
bool TournamentOfferActivator::IsPlayerCanBeJoinedToTournament() const { return false; }
bool TournamentOfferActivator::IsTournamentNeedToBeDeactivated() { return true; }
bool TournamentOfferActivator::IsTournamentOfferShouldPassedByCooldown() const { return false; }
void TournamentOfferActivator::SetTestLastOfferData(int) {}
void TournamentOfferActivator::DeactivateOffer() {}
void TournamentOfferActivator::UpdateOfferState() {}
}
