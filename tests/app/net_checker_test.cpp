#include "app/NetCheckerManager.hpp"

#include "app/NotificationManager.hpp"
#include "services/internet.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
struct NetChecker : testing::Test {
  NetCheckerManager monitor;
  int changes = 0;
  NetChecker() {
    EXPECT_FALSE(NetCheckerManager::InternetConnectonIsAvalible());
    monitor.Initialize().Forget();
    NotificationManager::AddObserver(&monitor, NetCheckerManager::NET_STATE, [this] { ++changes; });
  }
  void WaitFor(bool online) {
    RunInRealTime([&] { return NetCheckerManager::InternetConnectonIsAvalible() == online; });
  }
  static bool CheckNow() {
    std::optional<bool> answer;
    NetCheckerManager::CheckNetUpdateWithCallback([&](bool online) { answer = online; });
    RunInRealTime([&] { return answer.has_value(); });
    return answer.value_or(false);
  }
};

TEST_F(NetChecker, AnnouncesChangesOfItsRegularChecks) {
  NetCheckerManager::SetTimeBetweenCheck(0);
  monitor.StartCheckNetConnection();
  WaitFor(true);
  EXPECT_EQ(changes, 1);
  for (int status : {404, 204}) {
    services::LocalInternet().SetFaults({.status = status});
    WaitFor(false);
    services::LocalInternet().SetFaults({});
    WaitFor(true);
  }
  EXPECT_EQ(changes, 5);
}

TEST_F(NetChecker, AForcedCheckChangesTheStateSilently) {
  EXPECT_TRUE(CheckNow());
  EXPECT_TRUE(NetCheckerManager::InternetConnectonIsAvalible());
  services::LocalInternet().SetFaults({.status = 500});
  EXPECT_FALSE(CheckNow());
  EXPECT_FALSE(NetCheckerManager::InternetConnectonIsAvalible());
  EXPECT_EQ(changes, 0);
}
}
