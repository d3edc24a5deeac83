#include "analytics/events/GoalEvents.hpp"

#include "analytics/trackers/DailyWheelAnalyticsTracker.hpp"
#include "app/NotificationManager.hpp"
#include "goals/ActiveChallenge.hpp"
#include "goals/ActiveDailyGoal.hpp"
#include "goals/GoalsSystem.hpp"

namespace cribbage {
// FIXME: these wait for goals.
void GoalEvents::Log_DailyGoalStarted(const Notification&) {}
void GoalEvents::Log_DailyGoalCompleted(const Notification&) {}
void GoalEvents::Log_DailyGoalExpired(const Notification&) {}
void GoalEvents::Log_TemporaryGoalCompleted(const Notification&) {}
void GoalEvents::Log_TemporaryGoalExpired(const Notification&) {}
void GoalEvents::Log_Challenges_Started(const ActiveChallenge*) {}
void GoalEvents::Log_Challenges_Completed(const ActiveChallenge*) {}

void GoalEvents::Log_Challenges_Dialog(std::string_view trigger, std::string_view action) {
  Send("Challenge_Dialog", 1, "trigger", trigger, "action", action);
}
void GoalEvents::Log_Challenges_Recharge_Complete(std::string_view method, double secondsRemaining) {
  if (secondsRemaining > 0)
    Send("Challenge_Dialog", 1, "method", method, "timeRemaining", int(std::ceil(secondsRemaining / 60)));
  else
    Send("Challenge_Dialog", 1, "method", method);
}
void GoalEvents::Log_Challenges_Challenge_Skipped(std::string_view challengeId) {
  Send("Challenge_Skipped", 1, "ChallengeID", challengeId);
}
void GoalEvents::Log_Challenges_Challenge_Skipped_By_Rv(std::string_view challengeId) {
  Send("Challenge_Skipped", 1, "ChallengeID", challengeId, "SkipByRv", true);
}
void GoalEvents::Log_Challenge_Feedback(std::string_view challengeId, EnumMember action) {
  if (action.name != "Dismiss") Send("Challenge_Feedback", float(action.value), "id", challengeId);
  Send("Challenge_Feedback_Action", 1, "Action", action);
}

void GoalEvents::LogDailyWheelSpin() {
  Send("DailyWheelSpin", {}, "DailyWheelSpinsAll", DailyWheelAnalyticsTracker::TotalSpinsCounter(),
       "DailyWheelRewardedVideoSpin", DailyWheelAnalyticsTracker::TotalRewardedSpinsCounter());
}
void GoalEvents::LogDailyWheelSpinReward() {
  const auto& counts = DailyWheelAnalyticsTracker::RewardByTypeCounts();
  if (counts.empty())
    return LogInfo("[AnalyticsManager][LogDailyWheelSpinReward] there are no information about any reward");
  LogInfo("[AnalyticsManager][LogDailyWheelSpinReward] was logged: {} rewards", counts.size());
  SafeInvoke([&] { LogEvent("DailyWheelRewards", ToJson(counts)); });
}
}
