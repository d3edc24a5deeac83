#pragma once
#include <string>

#include "app/Service.hpp"
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(OnBoardingPlace, profileFirstOpen, lobbyOpenFtue, tournamentUnlock)

// Where a player without a name is asked for one: at one place, which a remote variable names.
class PlayerProfileOnBoardingController : public engine::RoutineOwner {
 public:
  using OnBoardingPlace = cribbage::OnBoardingPlace;
  static constexpr auto ON_BOARDING_COMPLETE_FLAG = "pf:onboardingComplete", ON_BOARDING_ABTEST_DEFAULT = "";
  PlayerProfileOnBoardingController();
  static bool OnBoardingAvailable();
  bool CanShowOBordingProfileInPlace(OnBoardingPlace place) const;
  static void SetOnBoardingComplete();

 private:
  engine::Routine ReadVariant();
  std::string variant;  // no place before the remote configuration is there
};
}
