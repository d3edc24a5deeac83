/*
 * On entering its state, moves the player up a league if the medals suffice and shows the unlocked
 * difficulty after a delay. Either way it ends by setting the same trigger.
 */
#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "engine/machine.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/ui/DifficultyUnlockedDialog.hpp"

namespace cribbage {
using engine::StateBehaviour;

class OnboardingLevelUpBehavior : public StateBehaviour {
  float levelUpDelay = 1;
  FIELDS(StateBehaviour, levelUpDelay)
  void Entered(Machine& machine) override {
    if (!LeagueManager::ReadyToLevelUp()) return machine.Set("Trig-LevelUpFinished");
    LeagueManager::LevelUp();
    AnalyticsManager::LogDifficultyUnlocked(LeagueManager::CurrentLeague());
    AppController::RunAfterDelay(levelUpDelay, [machine = Ref<Machine>(machine)] {
      DifficultyUnlockedDialog::Show(LeagueManager::CurrentLeague(), [machine](bool) {
        // The machine may be gone by the time the dialog closes.
        if (machine) machine->Set("Trig-LevelUpFinished");
      });
    });
  }
};
REGISTER(OnboardingLevelUpBehavior)
}
