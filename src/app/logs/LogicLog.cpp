#include "app/logs/LogicLog.hpp"

#include <fmt/chrono.h>

#include "app/AppController.hpp"
#include "base/log.hpp"
#include "base/secrets.hpp"

namespace cribbage {
void LogicLogManager::AddGameLog(EnumFeatureType feature, std::string_view message) {
  if (!AppController::IsDebug()) return;
  auto& pages = logData.at(size_t(feature));
  const auto text = fmt::format("\n\n{}", message);
  if (pages.empty() || pages.back().size() + text.size() > MAX_LENGTH)
    pages.push_back(fmt::format("PAGE {}", pages.size() + 1));
  pages.back() += text;
  updateLogListener.Raise(feature);
}
void LogicLogManager::CleanLog(EnumFeatureType feature) {
  logData.at(size_t(feature)).clear();
  updateLogListener.Raise(feature);
}

void LogicLog::SendingRequest(std::string_view functionName, const Json& parameters) const {
  AddLogMessage(fmt::format("Send Request\nSending request [{}]\n", functionName), parameters);
}
void LogicLog::RequestResponse(std::string_view requestName, const Json& data) const {
  AddLogMessage(fmt::format("Request Response\nResponse from request [{}]\n", requestName), data);
}
void LogicLog::RequestError(std::string_view requestName, std::string_view error, const Json& data) const {
  AddLogMessage(fmt::format("Request Error [{}]\n{}", requestName, error), data);
}
void LogicLog::AddLog(std::string_view message, const Json& data) const {
  AddLogMessage(fmt::format("LOG\n{}", message), data);
}
void LogicLog::ErrorInLogic(std::string_view message, const Json& data) const {
  AddLogMessage(fmt::format("Logic Error:\n{}", message), data);
}

void LogicLog::AddLogMessage(const std::string& message, const Json& data) const {
  if (!Log::Hears(LogKind::Info) && !AppController::IsDebug()) return;
  const auto now = engine::TheClock().UtcNow().time_since_epoch();
  const auto minutes = std::chrono::floor<std::chrono::minutes>(now).count() % (24 * 60);
  auto entry = fmt::format("{:02}:{:02} : {}", minutes / 60, minutes % 60, message);
  if (!data.is_null()) entry += "\n" + WithoutSecrets(data).dump(2, ' ', false, Json::error_handler_t::replace);
  if (showInDebugLog) LogInfo("{} : {}", Name(feature), entry);
  LogicLogManager::Instance().AddGameLog(feature, entry);
}
}
