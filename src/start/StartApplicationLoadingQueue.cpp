#include "start/StartApplicationLoadingQueue.hpp"

#include "base/log.hpp"
#include "start/Steps.hpp"

namespace cribbage {
LoadSequence StartApplicationLoadingQueue::GetLoadingQueue() {
  return LoadSequence(std::make_shared<LoadSequenceErrorHandler>())
      .Parallel<InitializeDailyLaunchStatisticStep>()
      .Sequential<InitializeAppManagerStepLoadingStep>()
      .Parallel<InitializeTournamentSystemStep>()
      .Sequential<InitializeCorvaneServiceStep>()
      .Sequential<NewVersionCheckStep>()
      .Sequential<InitializeFacebookManagerStepLoadingStep>()
      .Sequential<InitializeAnalyticsStep>()
      .Sequential<InitializeAppControllerStep>()
      .Sequential<InitializePlayFabStep>()
      .Sequential<LoginProcessStep>()
      .Sequential<InitializeLumoraSubscriptionLoadingStep>()
      .Sequential<InitializeAdManagerStep>()
      .Sequential<InitializeUtilityGameServiceStep>()
      .Sequential<InitializePopupManagerStep>()
      .Parallel<InitializeRvOfferStep>()
      .Parallel<InitializeAchievementManagerStep>()
      .Parallel<InitializeBreadcrumbMessagesStep>()
      .Parallel<InitializePerkManagerStep>()
      .Parallel<InitializeMoveHintGameControllerStep>()
      .Parallel<InitializePiggyBankStep>()
      .Parallel<InitializeOfferWallsStep>()
      .Parallel<InitializeSoundManagerStep>()
      .Parallel<InitializeSpecialOfferManagerStep>()
      .Parallel<InitializeCrossPromoStep>()
      .Sequential<InitializePlayerProfileStep>()
      .Sequential<InitializeUnlockGameModeManagerStep>()
      .Sequential<InitializeGoalServicesStep>()
      .Parallel<InitializeDailyWheelStep>()
      .Parallel<InitializeToasterManagerStep>()
      .Sequential<SwitchLocationStep>();
}

template <class... Steps>
static std::unique_ptr<ILoadingStep> MakeOneOf(std::type_index type) {
  std::unique_ptr<ILoadingStep> made;
  (void)((type == typeid(Steps) && (made = std::make_unique<Steps>())) || ...);
  return made;
}

std::unique_ptr<ILoadingStep> LoadingServiceFactory::TryCreateLoadingStep(const StepInfo& info) {
  if (!info.StepType) throw std::invalid_argument("LoadingStepType is Missing");
  return MakeOneOf<
      InitializeDailyLaunchStatisticStep, InitializeAppManagerStepLoadingStep, InitializeTournamentSystemStep,
      InitializeCorvaneServiceStep, NewVersionCheckStep, InitializeFacebookManagerStepLoadingStep,
      InitializeAnalyticsStep, InitializeAppControllerStep, InitializePlayFabStep, LoginProcessStep,
      InitializeLumoraSubscriptionLoadingStep, InitializeAdManagerStep, InitializeUtilityGameServiceStep,
      InitializePopupManagerStep, InitializeRvOfferStep, InitializeAchievementManagerStep,
      InitializeBreadcrumbMessagesStep, InitializePerkManagerStep, InitializeMoveHintGameControllerStep,
      InitializePiggyBankStep, InitializeOfferWallsStep, InitializeSoundManagerStep, InitializeSpecialOfferManagerStep,
      InitializeCrossPromoStep, InitializePlayerProfileStep, InitializeUnlockGameModeManagerStep,
      InitializeGoalServicesStep, InitializeDailyWheelStep, InitializeToasterManagerStep, SwitchLocationStep>(
      *info.StepType);
}
}
