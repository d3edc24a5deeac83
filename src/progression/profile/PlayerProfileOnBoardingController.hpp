#pragma once
#include "base/enums.hpp"
#include "engine/task.hpp"

namespace cribbage {
ENUMERATION(OnBoardingPlace, profileFirstOpen, lobbyOpenFtue, tournamentUnlock)

// Where a player without a name is asked for one: at one place, which a remote variable names.
class PlayerProfileOnBoardingController : public engine::Living {
 public:
  using OnBoardingPlace = cribbage::OnBoardingPlace;
  static constexpr auto ON_BOARDING_COMPLETE_FLAG = "pf:onboardingComplete", ON_BOARDING_ABTEST_DEFAULT = "";
  static bool OnBoardingAvailable();
  bool CanShowOBordingProfileInPlace(OnBoardingPlace place) const;
  static void SetOnBoardingComplete();
};
}
