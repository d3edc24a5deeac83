#pragma once
#include <functional>

#include "app/NotificationName.hpp"
#include "app/Service.hpp"

namespace cribbage {
// Whether the internet is reachable: asks a web site every few seconds and trusts nobody else.
class NetCheckerManager : public IInitializableService {
 public:
  static constexpr NotificationName NET_STATE{"nc:internetState"};  // posted when a regular check finds a change
  engine::Task<> Initialize() override;
  void StartCheckNetConnection();

  static bool InternetConnectonIsAvalible();
  // One check at once. Its result is stored without a word to the bus.
  static void CheckNetUpdateWithCallback(std::function<void(bool online)> callback);
  static void SetTimeBetweenCheck(int seconds);  // counts from the next start

  std::string echoServer;  // the site's address; empty: the one of the settings

 private:
  engine::Task<bool> Probe();
  engine::Routine CheckForEver(double pause);
  engine::Routine CheckOnce(std::function<void(bool)> callback);

  static engine::Ref<NetCheckerManager> instance;
  double timeBetweenCheck = 4, requestTimeOut = 2;
  bool online = false;
  engine::RoutineHandle checking;
};
}
