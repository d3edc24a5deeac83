#pragma once
#include "app/PlayFabEvents.hpp"
#include "app/records/PlayFab.hpp"

namespace cribbage {
// Scripts that run on the back end, and calls of its service that need a login.
struct PlayFabScripts : PlayFabEvents {
  using ScriptHandler = std::function<void(const ExecuteCloudScriptResult& result)>;
  using Done = std::function<void()>;

  // The one form tells everything that goes wrong by the result's error, the other keeps apart what never arrived.
  static void ExecuteCloudScript(const std::string& functionName, Json parameters, ScriptHandler handler);
  static void ExecuteCloudScript(ExecuteCloudScriptRequest request, ScriptHandler handler);
  static void ExecuteCloudScript(ExecuteCloudScriptRequest request, PlayFabHandler<ExecuteCloudScriptResult> handler);
  // Names and values in turn: Parameters("amount", 5, "source", "wheel").
  template <class... A>
  static Json Parameters(const A&... namesAndValues) {
    return ObjectOf({Json(namesAndValues)...});
  }
  static std::optional<std::map<std::string, std::string>> StringParameters(const std::vector<std::string>& pairs);
  static PlayFabError NotLoggedInError();

  static void GetUserCombinedInfo(const GetPlayerCombinedInfoRequestParams& request,
                                  PlayFabHandler<GetPlayerCombinedInfoResult> handler);
  static void GetUserCombinedInfo(PlayFabHandler<GetPlayerCombinedInfoResult> handler);

  using PlayFabEvents::LogEvent;  // kept until somebody is logged in
  static void LogEvent(const WriteClientPlayerEventRequest& request, PlayFabHandler<EmptyResult> handler);
  static void LogEvent(const std::string& name, const Json& parameters, PlayFabHandler<EmptyResult> handler);
  static void LogPendingEvents();

  static void Reset(Done completionHandler);
  static void SendTestNotification();
  static void GetABTestVariableValues(const std::string& functionName,
                                      PlayFabHandler<ExecuteCloudScriptResult> callback);

 private:
  static Json ObjectOf(const std::vector<Json>& namesAndValues);
};
}
