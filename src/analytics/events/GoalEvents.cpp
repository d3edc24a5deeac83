/*
 * Reports daily and temporary goals, challenges and the daily wheel. The goal handlers take the
 * goal out of a notification, turn it into parameters with TextsOf and send one or two events from
 * these. The challenge handlers take a pointer or plain texts and shorten the id of a generated
 * challenge where it is started or completed. The small helpers may throw, which is why they are
 * called inside SafeInvoke: bad input costs the event but does not disturb the game.
 */
#include "analytics/events/GoalEvents.hpp"

#include "analytics/trackers/DailyWheelAnalyticsTracker.hpp"
#include "app/NotificationManager.hpp"
#include "goals/ActiveChallenge.hpp"
#include "goals/ActiveDailyGoal.hpp"
#include "goals/TemporaryGoalManager.hpp"

namespace cribbage {
// What the goal events tell of a goal; both are without value when there is none.
template <class Goal>
static Json TextsOf(const Goal* goal) {
  // Both keys stay present with null values, so the event keeps the same shape with or without a
  // goal.
  if (!goal) return {{"GoalID", nullptr}, {"GoalLength", nullptr}};
  const auto* definition = goal->goal();
  // The length comes from the definition, so a goal whose definition is not found ends in an
  // exception, and its event is not sent.
  if (!definition) throw std::runtime_error("no goal is called " + goal->identifier);
  return {{"GoalID", goal->identifier}, {"GoalLength", definition->goalLength}};
}
// Takes the parameters by value, so the caller's copy stays as it was and can serve for several
// events.
static Json With(Json parameters, const char* key, Json value) {
  parameters[key] = std::move(value);
  return parameters;
}

void GoalEvents::Log_DailyGoalStarted(const Notification& notification) {
  SafeInvoke([&] {
    // The start finds its goal in the sender of the notification, whereas completion and expiry
    // find it in the data.
    const auto* goal = notification.sender.As<ActiveDailyGoal>();
    LogEvent("daily_goal_started", 1, With(TextsOf(goal), "Success", false));
  });
}
void GoalEvents::Log_DailyGoalCompleted(const Notification& notification) {
  SafeInvoke([&] {
    const Json goal = TextsOf(notification.Data<ActiveDailyGoal>());
    LogEvent("DailyGoal_Completed", 1, goal);
    // Completion sends 1 and expiry sends 0 under this same name, so the mean of the values is the
    // completion rate: three completed and one expired give 0.75.
    LogEvent("DailyGoal_CompletionRate", 1, With(goal, "Success", true));
  });
}
void GoalEvents::Log_DailyGoalExpired(const Notification& notification) {
  SafeInvoke([&] {
    LogEvent("DailyGoal_CompletionRate", 0, With(TextsOf(notification.Data<ActiveDailyGoal>()), "Success", false));
  });
}

static std::string TemporaryEventName(const char* name) {
  // The prefix is the type of temporary goal that the manager names at the time of sending, not
  // one taken from the goal in the notification.
  return fmt::format("{}_{}", Name(TemporaryGoalManager::TemporaryGoalType()), name);
}
void GoalEvents::Log_TemporaryGoalCompleted(const Notification& notification) {
  SafeInvoke([&] {
    const Json goal = TextsOf(notification.Data<TemporaryActiveGoal>());
    LogEvent(TemporaryEventName("Completed"), 1, goal);
    LogEvent(TemporaryEventName("CompletionRate"), 1, goal);
  });
}
void GoalEvents::Log_TemporaryGoalExpired(const Notification& notification) {
  SafeInvoke(
      [&] { LogEvent(TemporaryEventName("CompletionRate"), 0, TextsOf(notification.Data<TemporaryActiveGoal>())); });
}

// Ids of generated challenges end with what was generated.
static std::string CleanChallengeId(const std::string& id) { return id.substr(0, id.find(':')); }
static const ActiveChallenge& Present(const ActiveChallenge* challenge) {
  // Lets the handlers take a null pointer: the exception is thrown under their guard, and no event
  // is sent.
  return challenge ? *challenge : throw std::invalid_argument("no challenge");
}
void GoalEvents::Log_Challenges_Started(const ActiveChallenge* challenge) {
  SafeInvoke([&] {
    auto& started = Present(challenge);
    LogEvent("Challenge_Started", float(started.gameCount), ParametersOf("id", CleanChallengeId(started.challengeId)));
  });
}
void GoalEvents::Log_Challenges_Completed(const ActiveChallenge* challenge) {
  SafeInvoke([&] {
    auto& completed = Present(challenge);
    LogEvent("Challenge_Complete", float(completed.gameCount),
             ParametersOf("id", CleanChallengeId(completed.challengeId)));
  });
}

void GoalEvents::Log_Challenges_Dialog(std::string_view trigger, std::string_view action) {
  Send("Challenge_Dialog", 1, "trigger", trigger, "action", action);
}
void GoalEvents::Log_Challenges_Recharge_Complete(std::string_view method, double secondsRemaining) {
  // Seconds are rounded up to whole minutes, so 61 seconds give 2 and the last few seconds still
  // give 1. With nothing left, the key is omitted.
  if (secondsRemaining > 0)
    Send("Challenge_Dialog", 1, "method", method, "timeRemaining", int(std::ceil(secondsRemaining / 60)));
  else
    Send("Challenge_Dialog", 1, "method", method);
}
void GoalEvents::Log_Challenges_Challenge_Skipped(std::string_view challengeId) {
  Send("Challenge_Skipped", 1, "ChallengeID", challengeId);
}
void GoalEvents::Log_Challenges_Challenge_Skipped_By_Rv(std::string_view challengeId) {
  // The extra parameter is what sets this apart from the other kind of skip, which uses the same
  // event name.
  Send("Challenge_Skipped", 1, "ChallengeID", challengeId, "SkipByRv", true);
}
void GoalEvents::Log_Challenge_Feedback(std::string_view challengeId, EnumMember action) {
  // Dismissing is no opinion, so it sends only the action below. Another answer sends its
  // enumerator's number as the value as well.
  if (action.name != "Dismiss") Send("Challenge_Feedback", float(action.value), "id", challengeId);
  Send("Challenge_Feedback_Action", 1, "Action", action);
}

void GoalEvents::LogDailyWheelSpin() {
  Send("DailyWheelSpin", {}, "DailyWheelSpinsAll", DailyWheelAnalyticsTracker::TotalSpinsCounter(),
       "DailyWheelRewardedVideoSpin", DailyWheelAnalyticsTracker::TotalRewardedSpinsCounter());
}
void GoalEvents::LogDailyWheelSpinReward() {
  const auto& counts = DailyWheelAnalyticsTracker::RewardByTypeCounts();
  // Without rewards there is nothing to send, so this only leaves a line in the log.
  if (counts.empty())
    return LogInfo("[AnalyticsManager][LogDailyWheelSpinReward] there are no information about any reward");
  LogInfo("[AnalyticsManager][LogDailyWheelSpinReward] was logged: {} rewards", counts.size());
  SafeInvoke([&] { LogEvent("DailyWheelRewards", ToJson(counts)); });
}
}
