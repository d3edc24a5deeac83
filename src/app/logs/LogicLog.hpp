#pragma once
#include <array>

#include "app/Singletons.hpp"
#include "base/archive.hpp"
#include "base/event.hpp"

namespace cribbage {
ENUMERATION(EnumFeatureType, tournmanet, gamePlay, service, authorization, subscriptions, ddnaAnalytic, corvaneAnalytic,
            appsFlyer)

// The pages of the debug console: what each feature did. Kept in debug builds only.
class LogicLogManager : public SingleToneClass<LogicLogManager> {
 public:
  using Pages = std::vector<std::string>;
  static constexpr size_t MAX_LENGTH = 15000;
  Event<EnumFeatureType> updateLogListener;

  void AddGameLog(EnumFeatureType feature, std::string_view message);
  const Pages& GetLogByType(EnumFeatureType feature) const { return logData.at(size_t(feature)); }
  void CleanLog(EnumFeatureType feature);

 private:
  std::array<Pages, 8> logData;
};

// Notes of one feature, to the console log and to its pages. Data is any value that can be written as JSON;
// what would log somebody in is blanked.
class LogicLog {
 public:
  void SendingRequest(std::string_view functionName, const Json& parameters = {}) const;
  void RequestResponse(std::string_view requestName, const Json& data = {}) const;
  void RequestError(std::string_view requestName, std::string_view error, const Json& data = {}) const;
  void AddLog(std::string_view message, const Json& data = {}) const;
  void ErrorInLogic(std::string_view message, const Json& data = {}) const;
  template <class T>
    requires Described<T>
  void AddLog(std::string_view message, const T& data) const {
    AddLog(message, ToJson(data, JsonForm{.names = true}));
  }

 protected:
  LogicLog(EnumFeatureType feature, bool showInDebugLog) : feature(feature), showInDebugLog(showInDebugLog) {}

 private:
  void AddLogMessage(const std::string& message, const Json& data) const;
  const EnumFeatureType feature;
  const bool showInDebugLog;
};

template <EnumFeatureType type, bool shown = true>
class LogicLogCommponent : public LogicLog {
 public:
  static const LogicLogCommponent& Instance() {
    static const LogicLogCommponent instance;
    return instance;
  }

 private:
  LogicLogCommponent() : LogicLog(type, shown) {}
};
using TournamentLogCommand = LogicLogCommponent<EnumFeatureType::tournmanet>;
using ServiceLogCommand = LogicLogCommponent<EnumFeatureType::service>;
using GamePlayLogCommand = LogicLogCommponent<EnumFeatureType::gamePlay>;
using AuthorizationLogComponent = LogicLogCommponent<EnumFeatureType::authorization>;
using SubscriptionLogicCommand = LogicLogCommponent<EnumFeatureType::subscriptions>;
using DDNAAnalyticLogCommand = LogicLogCommponent<EnumFeatureType::ddnaAnalytic>;
using CorvaneLogCommand = LogicLogCommponent<EnumFeatureType::corvaneAnalytic>;
using AppsFlyerLogCommand = LogicLogCommponent<EnumFeatureType::appsFlyer>;
}
