#include "app/logs/EventLogs.hpp"

#include "app/AppController.hpp"
#include "base/log.hpp"
#include "base/secrets.hpp"

namespace cribbage {
void AnalyticsLogManager::AddFBAnalyticsLog(EnumAnalyticType type, std::string_view eventName, const Json& parameters) {
  if (!AppController::IsDebug()) return;
  auto& log = logData.at(size_t(type));
  log += fmt::format("\n\nEvent: {}", eventName);
  for (auto& [key, value] : WithoutSecrets(parameters).items())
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
}
