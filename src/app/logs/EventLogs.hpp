#pragma once
#include "app/Singletons.hpp"
#include "base/archive.hpp"
#include "base/log.hpp"
#include "engine/fields.hpp"

// Further pages of the debug console.
namespace cribbage {
ENUMERATION(EnumAnalyticType, piggyBank, progressionSystem, gamePlay, tournament)

class AnalyticsLogManager : public SingleToneClass<AnalyticsLogManager> {
 public:
  std::function<void(EnumAnalyticType)> updateLogListener;
  void AddFBAnalyticsLog(EnumAnalyticType type, std::string_view eventName, const Json& parameters);
  const std::string& GetLogByType(EnumAnalyticType type) const { return logData.at(size_t(type)); }
  void CleanLog(EnumAnalyticType type);

 private:
  std::array<std::string, 4> logData;
};

class AppsFlyerNotificationLogManager : public SingleToneClass<AppsFlyerNotificationLogManager> {
 public:
  std::function<void()> updateLogListener;
  void AddAppsFlyerNotification(std::string_view eventName, const std::map<std::string, std::string>& values);
  const std::string& GetLogText() const { return messages; }
  void ResetLog() { messages.clear(); }

 private:
  std::string messages;
};

struct LogUtils {
  static void Log(std::string_view text, std::string_view colour);  // in debug builds only
  static std::string GetColorText(std::string_view message, std::string_view colour);
};

// Events about the game's own health.
struct PlayFabEventLog {
  // `arguments`: names and values in turn.
  static void AddTournamentRequestErrorLog(const std::string& errorName, const std::vector<Json>& arguments = {});
  static void AddOfflineLog(engine::Local startedBeOnline, engine::Local startedBeOffline);
};

// A component that tells what it does while `debugMode` is set in its template.
class DebuggableComponent : public engine::Component {
 public:
  bool debugMode = false;
  FIELDS(Component, debugMode)

 protected:
  template <class... A>
  void Info(fmt::format_string<const A&...> text, const A&... arguments) const {
    if (debugMode) LogInfo(text, arguments...);
  }
};
}
