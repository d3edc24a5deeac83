#include "app/NetCheckerManager.hpp"

#include "app/AppSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "services/internet.hpp"

namespace cribbage {
engine::Ref<NetCheckerManager> NetCheckerManager::instance;

engine::Task<> NetCheckerManager::Initialize() {
  if (!instance) instance = this;
  return engine::Finished();
}
bool NetCheckerManager::InternetConnectonIsAvalible() { return instance && instance->online; }
void NetCheckerManager::SetTimeBetweenCheck(int seconds) {
  if (instance) instance->timeBetweenCheck = seconds;
}

void NetCheckerManager::StartCheckNetConnection() {
  checking.Stop();
  checking = StartRoutine(CheckForEver(timeBetweenCheck));
}

engine::Task<bool> NetCheckerManager::Probe() {
  if (echoServer.empty()) echoServer = AppSettings::Text("echoServer");
  const std::string url = echoServer == "local" ? services::LocalInternet().Address() : echoServer;
  const auto answer =
      co_await engine::SendHttp({.method = "HEAD", .url = url, .body = {}, .headers = {}, .timeout = requestTimeOut});
  co_return answer.status == 200;
}

static const char* NetStateName(bool online) { return online ? "Connected" : "Disconected"; }

engine::Routine NetCheckerManager::CheckForEver(double pause) {
  while (true) {
    const bool now = co_await Probe();
    if (std::exchange(online, now) != now) {
      ServiceLogCommand::Instance().AddLog(fmt::format("NetState is {}", NetStateName(now)));
      NotificationManager::PostNotification(NET_STATE);
    }
    co_await engine::Seconds(pause);
  }
}

void NetCheckerManager::CheckNetUpdateWithCallback(std::function<void(bool)> callback) {
  LogWarning("[!!!!!!!!!!! LoginProcessStep] CheckNetUpdateWithCallback ");
  if (instance)
    instance->StartRoutine(instance->CheckOnce(std::move(callback)));
  else if (callback)
    callback(false);
}
engine::Routine NetCheckerManager::CheckOnce(std::function<void(bool)> callback) {
  online = co_await Probe();
  ServiceLogCommand::Instance().AddLog(fmt::format(" FORCE NetState is {}", NetStateName(online)));
  if (callback) callback(online);
}
}
