#include "app/AppController.hpp"
#include "app/StartArguments.hpp"
#include "backend/PlayFabManager.hpp"
#include "goals/ChallengeManager.hpp"
#include "goals/ui/ChallengesDialog.hpp"
#include "progression/LeagueManager.hpp"

// Screens to look at, with what is needed for them.
namespace cribbage {
static void PutChallengeInto(const std::string& state) {
  const auto active = ChallengeManager::ActiveChallenge();
  const auto* definition = active ? active->challenge() : nullptr;
  if (!definition) return;
  if (state == "charging") {
    auto later = *definition;
    later.chargeTime = AppController::DefaultChallengeRechargeTime;
    later.parameters[Challenge::generatedParameterKey] = "true";
    return ChallengeManager::ActivateGeneratedChallenge(later);
  }
  if (state == "promotion") PlayFabManager::LeagueAddMedals(LeagueManager::MedalsRemaining() - 1);
  active->Start();
  if (state != "started") active->Complete(false);
}
SCREEN(challenges, "the tasks: challenges:charging, started, completed, promotion") {
  if (!word.empty()) PutChallengeInto(word);
  ChallengesDialog::Show(ChallengesSource::Open, {});
}
SCREEN(firstchallenges, "the first medal") { ChallengesDialog::ShowFTUE(ChallengesSource::Open, {}); }
}
