#include "app/AppManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "engine/robot.hpp"
#include "services/browser.hpp"
#include "services/device.hpp"
#include "start/Steps.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
struct NewVersion : testing::Test {
  Json variables = Json::object();
  engine::Robot robot;
  AppManager assets;
  NewVersionCheckStep step;
  void SetUp() override {
    Log::SetListener([](LogKind, const std::string&) {});
    assets.Initialize().Forget();
    services::TheDevice().facts.bundleVersion = "1.2.0";
    VariableManager::remoteValue = [this](const std::string& key) {
      return variables.contains(key) ? &variables[key] : nullptr;
    };
  }
  engine::Task<> CheckAgainst(const char* minimal, const char* recommended) {
    variables = {{"versionMinimal", minimal}, {"versionRecommended", recommended}};
    return step.Start({});
  }
};

TEST_F(NewVersion, IsOfferedOnce) {
  const auto check = CheckAgainst("1.1.0", "1.3.0");
  robot.WaitFor("NewVersionPopup/UpgradeBtn");
  robot.Press("NewVersionPopup/UpgradeBtn");
  EXPECT_EQ(services::LastOpenedAddress(), "market://details?id=com.corvane.cribbage");
  EXPECT_FALSE(check.Done());
  robot.Press("NewVersionPopup/ContinueBtn");
  EXPECT_TRUE(check.Done());
  EXPECT_TRUE(CheckAgainst("1.1.0", "1.3.0").Done());
  EXPECT_FALSE(CheckAgainst("1.1.0", "1.4.0").Done());
}
TEST_F(NewVersion, IsNeededBelowTheSmallestOne) {
  const auto check = CheckAgainst("1.2.1", "1.2.1");
  robot.WaitFor("NewVersionPopup/UpgradeBtn");
  EXPECT_FALSE(robot.Find("ContinueBtn") || robot.Find("CloseBtn"));
  robot.Wait(5);
  EXPECT_FALSE(check.Done());
}
TEST_F(NewVersion, LocksNobodyOutWithANameThatCantBeRead) {
  EXPECT_TRUE(CheckAgainst("newest", "1,3").Done());
  robot.Wait(.1);
}
}
