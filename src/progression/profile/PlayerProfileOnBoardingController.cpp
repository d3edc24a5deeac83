#include "progression/profile/PlayerProfileOnBoardingController.hpp"

#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "progression/profile/PlayerProfileManager.hpp"

namespace cribbage {
PlayerProfileOnBoardingController::PlayerProfileOnBoardingController() { StartRoutine(ReadVariant()); }
engine::Routine PlayerProfileOnBoardingController::ReadVariant() {
  co_await engine::Until(VariableManager::AreKnown);
  variant =
      VariableManager::GetVariable(ABTestPredefinedVariable::UserNameOnboardingVariant, ON_BOARDING_ABTEST_DEFAULT);
}
bool PlayerProfileOnBoardingController::OnBoardingAvailable() {
  return !PlayFabManager::GetFlag(ON_BOARDING_COMPLETE_FLAG) &&
         PlayerProfileManager::CurrentPlayerProfile().IsNameDefault();
}
bool PlayerProfileOnBoardingController::CanShowOBordingProfileInPlace(OnBoardingPlace place) const {
  return OnBoardingAvailable() && Name(place) == variant;
}
void PlayerProfileOnBoardingController::SetOnBoardingComplete() {
  PlayFabManager::SetFlag(ON_BOARDING_COMPLETE_FLAG, true);
}
}
