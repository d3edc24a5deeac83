/*
 * Declares the static calls that report goals, challenges and the daily wheel. Goals arrive inside
 * notifications, challenges as pointers or as plain ids. Calls are independent of one another as
 * far as this struct goes, since it keeps no state.
 */
#pragma once
#include "analytics/events/EventPipeline.hpp"

namespace cribbage {
class ActiveChallenge;
struct Notification;

// Daily and temporary goals, challenges, and the wheel. Those with a notification hear of it by themselves.
struct GoalEvents : EventPipeline {
  static void Log_DailyGoalStarted(const Notification& notification);
  static void Log_DailyGoalCompleted(const Notification& notification);
  static void Log_DailyGoalExpired(const Notification& notification);
  static void Log_TemporaryGoalCompleted(const Notification& notification);
  static void Log_TemporaryGoalExpired(const Notification& notification);
  // The pointer may be null here and on completion; then no event is sent.
  static void Log_Challenges_Started(const ActiveChallenge* challenge);
  static void Log_Challenges_Completed(const ActiveChallenge* challenge);

  static void Log_Challenges_Dialog(std::string_view trigger, std::string_view action);
  // The default of zero means that no time is left, and the event then carries none.
  static void Log_Challenges_Recharge_Complete(std::string_view method, double secondsRemaining = 0);
  static void Log_Challenges_Challenge_Skipped(std::string_view challengeId);
  static void Log_Challenges_Challenge_Skipped_By_Rv(std::string_view challengeId);
  // Both halves of the action count: its number becomes the value, and the name "Dismiss" is
  // treated apart.
  static void Log_Challenge_Feedback(std::string_view challengeId, EnumMember action);

  static void LogDailyWheelSpin();
  static void LogDailyWheelSpinReward();
};
}
