#pragma once
#include "app/ComponentManager.hpp"
#include "app/Notifications.hpp"
#include "goals/ActiveChallenge.hpp"
#include "goals/GoalsSystem.hpp"

namespace cribbage {
// Gives each player one challenge after the other; a collected one brings medals for the next league.
class ChallengeManager : public GoalsSystem, public IUpdatableService {
 public:
  static constexpr NotificationName ChallengeCreatedNotification{"ChallengeCreated"},
      ChallengeUpdatedNotification{"ChallengeUpdated"}, ChallengeStartedNotification{"ChallengeStarted"},
      ChallengeCompletedNotification{"ChallengeCompleted"}, ChallengeCollectedNotification{"ChallengeCollected"},
      ChallengeChargeCompletedNotification{"ChallengeChargeCompleted"},
      ChallengePurchasedNotification{"ChallengePurchased"}, SkipChallengeTimerNotification{"SkipChallengeTimer"};
  using Ids = std::vector<std::string>;

  EnumGoalSystemType SystemType() const override { return EnumGoalSystemType::challanges; }
  void Update() override;

  static Ptr<cribbage::ActiveChallenge> ActiveChallenge();  // null before there is one
  static void Collect(const Ptr<cribbage::ActiveChallenge>& activeChallenge);
  static void EnumerateActiveChallenges(const std::function<void(cribbage::ActiveChallenge&)>& handler);
  static bool HasChargingChallenges();
  static bool HasCollectableChallenges();
  static bool HasCompletedChallenge(const std::string& challengeId);
  static bool SkippedLastChallenge();
  static void SetSkippedLastChallenge(bool skipped);
  static Ids completedChallenges();
  static const Challenge* LastCollectedChallenge();
  static const Challenge* GetChallenge(const std::string& id);  // null for none
  static std::vector<const Challenge*> GetChallengeTemplates();
  static std::optional<Challenge> CreateRandomChallenge(const Challenge& challengeTemplate);
  static void ActivateGeneratedChallenge(const Challenge& challenge);
  static void Reset();

 protected:
  void InitSharedManager() override;
  void ActivateGoalSystem() override;
};
}
