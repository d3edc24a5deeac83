#include "goals/ChallengeManager.hpp"
#include "goals/ui/ChallengesDialog.hpp"
#include "goals/ui/CompletedChallenge.hpp"

// What the animations of the challenges' screens set off.
namespace cribbage {
using engine::StateBehaviour;

class CollectChallengeBehavior : public StateBehaviour {
  void Entered(Machine&) override {
    auto* card = Owner().Get<CompletedChallenge>();
    card ? card->CollectAnimationCompleted() : ChallengeManager::Collect(ChallengeManager::ActiveChallenge());
  }
};
REGISTER(CollectChallengeBehavior)

class CollectChallengeInParentBehavior : public StateBehaviour {
  void Entered(Machine&) override {
    if (auto* card = Owner().GetInParents<CompletedChallenge>()) card->CollectChallenge();
  }
};
REGISTER(CollectChallengeInParentBehavior)

class MedalCollectedAnimationBehavior : public StateBehaviour {
  void Entered(Machine&) override {
    if (auto* card = Owner().Get<CompletedChallenge>()) card->CollectChallenge();
  }
};
REGISTER(MedalCollectedAnimationBehavior)

class InstantCompleteChallengeBehavior : public StateBehaviour {
  void Entered(Machine&) override {
    if (const auto active = ChallengeManager::ActiveChallenge()) active->CompleteRecharge(0);
  }
};
REGISTER(InstantCompleteChallengeBehavior)

class FTUEChallengeFadeOutBehavior : public StateBehaviour {
  void Entered(Machine&) override {
    if (auto* dialog = Owner().Get<FTUE_ChallengesDialog>()) dialog->ShowNameOnBoarding();
  }
};
REGISTER(FTUEChallengeFadeOutBehavior)
}
