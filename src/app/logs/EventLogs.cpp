#include "app/logs/EventLogs.hpp"

#include "app/AppController.hpp"
#include "app/PlayFabEvents.hpp"
#include "app/utils/DateUtils.hpp"
#include "base/log.hpp"
#include "base/secrets.hpp"

namespace cribbage {
void AnalyticsLogManager::AddFBAnalyticsLog(EnumAnalyticType type, std::string_view eventName, const Json& parameters) {
  if (!AppController::IsDebug()) return;
  auto& log = logData.at(size_t(type));
  log += fmt::format("\n\nEvent: {}", eventName);
  const Json shown = WithoutSecrets(parameters);
  for (auto& [key, value] : shown.items())
    log += fmt::format("\n{}: {}", key, value.is_string() ? value.get<std::string>() : value.dump());
  if (updateLogListener) updateLogListener(type);
}
void AnalyticsLogManager::CleanLog(EnumAnalyticType type) {
  logData.at(size_t(type)).clear();
  if (updateLogListener) updateLogListener(type);
}

void AppsFlyerNotificationLogManager::AddAppsFlyerNotification(std::string_view eventName,
                                                               const std::map<std::string, std::string>& values) {
  messages += fmt::format("Event: {}", eventName);
  for (auto& [key, value] : values) messages += fmt::format("\n{} : {}", key, IsSecret(key) ? "***" : value);
  messages += "\n\n\n";
  if (updateLogListener) updateLogListener();
}

std::string LogUtils::GetColorText(std::string_view message, std::string_view colour) {
  return AppController::IsDebug() ? fmt::format("DEBUG MESSAGE  :{} : {}", colour, message) : std::string();
}
void LogUtils::Log(std::string_view text, std::string_view colour) {
  if (AppController::IsDebug()) LogInfo("{}", GetColorText(text, colour));
}

void PlayFabEventLog::AddTournamentRequestErrorLog(const std::string& errorName, const std::vector<Json>& arguments) {
  Json parameters = Json::object();
  if (arguments.size() % 2)
    LogError("AnalyticsManager Error: Parameters requires an even number of arguments: {}", arguments.size());
  else
    for (size_t i = 0; i < arguments.size(); i += 2) parameters[arguments[i].get<std::string>()] = arguments[i + 1];
  parameters["Error"] = errorName;
  PlayFabEvents::LogEvent("client_tournament_error", parameters);
}
void PlayFabEventLog::AddOfflineLog(engine::Local startedBeOnline, engine::Local startedBeOffline) {
  PlayFabEvents::LogEvent("client_was_offline", {{"Offline", DateUtils::DateTimeToString(startedBeOffline)},
                                                 {"Online", DateUtils::DateTimeToString(startedBeOnline)}});
}
}
