/*
 * Reports how the application starts and how it fares: launch, connection, loading, tests that the
 * player joins, events ordered by the back end, and health. Most of it goes straight through Send,
 * with device and service state read at the moment of the call. The connection report is a routine
 * that waits before it sends. At the end stand methods of AnalyticsSystem, which reach the
 * protected Send through a small struct that makes it public.
 */
#include "analytics/events/LaunchEvents.hpp"

#include "ads/AdManager.hpp"
#include "app/AnalyticsSystem.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/records/EventToRecord.hpp"
#include "backend/PlayFabManager.hpp"
#include "progression/social/FacebookManager.hpp"

namespace cribbage {
// The build for the usual store has always been counted with the one for the other phones.
static const char* LaunchEventName() {
  const auto& device = services::TheDevice().facts;
  using services::InstallStore, services::RuntimePlatform;
  if (device.platform == RuntimePlatform::IPhonePlayer) return "Launch_iOS";
  if (device.platform == RuntimePlatform::Android && device.store == InstallStore::Google) return "Launch_iOS";
  if (device.platform == RuntimePlatform::Android && device.store == InstallStore::Amazon) return "Launch_Amazon";
  // What is left falls through to here, so an Android device with neither of the two stores above
  // is also counted as Launch_Editor.
  return device.platform == RuntimePlatform::WebGLPlayer ? "Launch_FacebookArcade" : "Launch_Editor";
}
void LaunchEvents::RecordLaunchEvent() { Send(LaunchEventName(), {}); }

engine::Routine LaunchEvents::RecordLaunchConnection() {
  // Reachability starts out undecided, and asking too early could report a player as offline who
  // is not. There is no time limit: while it stays unknown, nothing is sent.
  co_await engine::Until([] { return SystemInfoManager::CurrentReachability() != Reachability::Unknown; });
  Send("App_Launch", 1, "Connectivity", SystemInfoManager::IsReachable() ? "Online" : "Offline");
}
void LaunchEvents::Log_LoadComplete() {
  // The event's value is the time since the start of the engine's clock, so this must be called
  // just when loading ends.
  Send("LoadComplete", float(engine::TheClock().SinceStart()), "GotAd",
       AdManager::HasInterstitial() ? "Success" : "Fail");
}
void LaunchEvents::Log_NavigateToLobby() { Send("Screen_Opened", {}, "Screen", "Lobby"); }
void LaunchEvents::Log_PlayNowButtonPressed(std::string_view location) {
  Send("PlayNowButtonPressed", {}, "Location", location);
}
void LaunchEvents::Log_ReviewResult(std::string_view trigger, std::string_view result) {
  Send("ReviewMe", {}, "Trigger", trigger, "Result", result);
}

void LaunchEvents::Log_ABTestStart(const std::string& testName, std::string_view cohort) {
  // Counts of 0 and 1 make a new player; from the second session on it is a returning one.
  const bool isNew = PlayFabManager::sessionCount() < 2;
  Send("AB_Test_" + testName, 1, "cohort", cohort, "IsNew", isNew ? "NewPlayer" : "ReturnPlayer");
}
void LaunchEvents::Log_PlayFab_ABTestJoin(std::string_view testName, int bucketIndex, std::string_view cohort,
                                          const Json& bucketValue) {
  Send("PlayerJoinedABTest", {}, "Name", testName, "Bucket", bucketIndex, "Cohort", cohort, "Value", bucketValue);
}
void LaunchEvents::LogRemoteEvents(const std::vector<EventToRecord>& events) {
  // The guard is inside the loop, so each event fails alone: if the second of three has no name,
  // the first and third are still sent.
  for (auto& event : events)
    SafeInvoke([&] {
      if (event.eventName.empty()) throw std::invalid_argument("an event without a name");
      LogEvent(event.eventName, 1, event.parameters);
    });
}

void LaunchEvents::LogHealthEvent(const std::string& name, const std::vector<Json>& keysAndValues) {
  // The parameters are built inside the guard because a repeated key or a key that is not a string
  // throws. An odd list gives null parameters, and the event is sent with these.
  SafeInvoke([&] { LogEvent("Health_" + name, 1, Parameters(keysAndValues)); });
}
void LaunchEvents::Health_DeltaDnaSegmentationIsReady(float seconds) {
  // The same number goes out twice, as the event's value and as a parameter.
  Send("Health_DeltaDNA_Segmentation_Is_Ready", seconds, "time", seconds);
}
void LaunchEvents::TestFacebookEventCall() {
  const auto& device = services::TheDevice().facts;
  SendAndShow(EnumAnalyticType::gamePlay, "Test_Facebook_Event", {}, "Platform", device.platform, "DateTime",
              engine::ToIso(engine::TheClock().UtcNow()), "VersionApp", device.bundleVersion);
}

// What the application itself reports.
struct SystemEvents : EventPipeline {
  using EventPipeline::Send;
};
// The event is built here at the call, so the journal names this method as the reporter, not the
// struct in between.
void AnalyticsSystem::Log_System_UserLanguage(std::string_view language) {
  SystemEvents::Send("System_UserLanguage", {}, "Result", language);
}
void AnalyticsSystem::Log_System_UserLanguageChanged(std::string_view from, std::string_view to) {
  SystemEvents::Send("System_UserLanguageChanged", {}, "Old", from, "New", to);
}
void AnalyticsSystem::LogOfflineDialog(std::string_view source, std::string_view error) {
  // Records the state of network, PlayFab and Facebook together, so that the reason for the dialog
  // can be told from one event.
  SystemEvents::Send("Health_OfflineDialog", 1, "IsReachable", SystemInfoManager::IsReachable(), "PlayFabMgr",
                     PlayFabManager::IsClientLoggedIn(), "FacebookMgr", FacebookManager::State(), "Source", source,
                     "Error", error);
}
}
