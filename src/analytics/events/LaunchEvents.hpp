#pragma once
#include "analytics/events/EventPipeline.hpp"
#include "engine/routine.hpp"

namespace cribbage {
struct EventToRecord;

// The start of the game, its health, and the tests that the player takes part in.
struct LaunchEvents : EventPipeline {
  static void RecordLaunchEvent();
  static engine::Routine RecordLaunchConnection();  // sends when it is known whether there is a network
  static void Log_LoadComplete();
  static void Log_NavigateToLobby();
  static void Log_PlayNowButtonPressed(std::string_view location);
  static void Log_ReviewResult(std::string_view trigger, std::string_view result);

  static void Log_ABTestStart(const std::string& testName, std::string_view cohort);
  static void Log_PlayFab_ABTestJoin(std::string_view testName, int bucketIndex, std::string_view cohort,
                                     const Json& bucketValue);
  static void LogRemoteEvents(const std::vector<EventToRecord>& events);  // what the back end wants to be reported

  static void LogHealthEvent(const std::string& name, const std::vector<Json>& keysAndValues);
  static void Health_DeltaDnaSegmentationIsReady(float seconds);
  static void TestFacebookEventCall();
};
}
