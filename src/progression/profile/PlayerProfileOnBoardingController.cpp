#include "progression/profile/PlayerProfileOnBoardingController.hpp"

#include "backend/PlayFabManager.hpp"
#include "progression/profile/PlayerProfileManager.hpp"

namespace cribbage {
bool PlayerProfileOnBoardingController::OnBoardingAvailable() {
  return !PlayFabManager::GetFlag(ON_BOARDING_COMPLETE_FLAG) &&
         PlayerProfileManager::CurrentPlayerProfile().IsNameDefault();
}
// FIXME: nobody is asked for a name yet.
bool PlayerProfileOnBoardingController::CanShowOBordingProfileInPlace(OnBoardingPlace) const { return false; }
void PlayerProfileOnBoardingController::SetOnBoardingComplete() {
  PlayFabManager::SetFlag(ON_BOARDING_COMPLETE_FLAG, true);
}
}
