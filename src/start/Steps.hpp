#pragma once
#include "app/loading/LoadSequence.hpp"

namespace cribbage {
#define LOADING_STEP(Class)                  \
  struct Class : LoadingStep {               \
    engine::Task<> StartInternal() override; \
  };
LOADING_STEP(InitializeDailyLaunchStatisticStep)
LOADING_STEP(InitializeAppManagerStepLoadingStep)
LOADING_STEP(InitializeTournamentSystemStep)
LOADING_STEP(InitializeCorvaneServiceStep)
LOADING_STEP(NewVersionCheckStep)
LOADING_STEP(InitializeFacebookManagerStepLoadingStep)
LOADING_STEP(InitializeAnalyticsStep)
LOADING_STEP(InitializeAppControllerStep)
LOADING_STEP(InitializePlayFabStep)
LOADING_STEP(LoginProcessStep)
LOADING_STEP(InitializeLumoraSubscriptionLoadingStep)
LOADING_STEP(InitializeAdManagerStep)
LOADING_STEP(InitializeUtilityGameServiceStep)
LOADING_STEP(InitializePopupManagerStep)
LOADING_STEP(InitializeRvOfferStep)
LOADING_STEP(InitializeAchievementManagerStep)
LOADING_STEP(InitializeBreadcrumbMessagesStep)
LOADING_STEP(InitializePerkManagerStep)
LOADING_STEP(InitializeMoveHintGameControllerStep)
LOADING_STEP(InitializePiggyBankStep)
LOADING_STEP(InitializeOfferWallsStep)
LOADING_STEP(InitializeSoundManagerStep)
LOADING_STEP(InitializeSpecialOfferManagerStep)
LOADING_STEP(InitializeCrossPromoStep)
LOADING_STEP(InitializePlayerProfileStep)
LOADING_STEP(InitializeUnlockGameModeManagerStep)
LOADING_STEP(InitializeGoalServicesStep)
LOADING_STEP(InitializeDailyWheelStep)
LOADING_STEP(InitializeToasterManagerStep)
LOADING_STEP(SwitchLocationStep)
#undef LOADING_STEP
}
