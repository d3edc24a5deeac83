#include "app/AppController.hpp"
#include "app/StartArguments.hpp"
#include "backend/PlayFabManager.hpp"
#include "goals/ChallengeManager.hpp"
#include "goals/DailyGoalManager.hpp"
#include "goals/TemporaryGoalManager.hpp"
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
template <class Goals>
static void PutGoalInto(const std::string& state) {
  auto* goals = Goals::Shared();
  if (goals && !goals->IsActivated) goals->Activate();  // a first start learns only later that it is served
  const auto offered = goals ? goals->Goals() : std::vector<const DailyGoal*>();
  if (offered.size() < 2) return;
  const auto next = *offered[1];
  goals->ActivateGoal(*offered[0]);
  if (state != "started") Goals::CompleteActiveGoal();
  if (state != "charging") return;
  Goals::CollectActiveGoal();
  goals->ActivateGoal(next);
}
SCREEN(challenges, "the tasks and goals: challenges:charging, started, completed, promotion") {
  if (!word.empty())
    PutChallengeInto(word), PutGoalInto<DailyGoalManager>(word), PutGoalInto<TemporaryGoalManager>(word);
  ChallengesDialog::Show(ChallengesSource::Open, {});
}
SCREEN(firstchallenges, "the first medal") { ChallengesDialog::ShowFTUE(ChallengesSource::Open, {}); }
}
