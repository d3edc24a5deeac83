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
  // Answers come in real time, so frames run until the state is there.
  void WaitFor(bool online) {
    for (int i = 0; NetCheckerManager::InternetConnectonIsAvalible() != online && i < 100000; ++i)
      engine::TheWorld().Step(.01);
    EXPECT_EQ(NetCheckerManager::InternetConnectonIsAvalible(), online);
  }
  static bool CheckNow() {
    std::optional<bool> answer;
    NetCheckerManager::CheckNetUpdateWithCallback([&](bool online) { answer = online; });
    while (!answer) engine::TheWorld().Step(.001);
    return *answer;
  }
};

TEST_F(NetChecker, AnnouncesChangesOfItsRegularChecks) {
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
