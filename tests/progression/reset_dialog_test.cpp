#include "progression/ui/ResetDialog.hpp"

#include "engine/input.hpp"
#include "engine/robot.hpp"
#include "progression/social/FacebookManager.hpp"
#include "services/social/local_social.hpp"
#include "tests/backend/account.hpp"

namespace cribbage {
using services::LocalSocial;

TEST(ResetDialog, StaysUntilThePlayerHasDecided) {
  Log::SetListener([](LogKind, const std::string&) {});
  (new StorageManager)->Initialize().Forget();
  (new FacebookManager)->Initialize().Forget();
  engine::Robot robot;
  std::vector<bool> told;
  const auto open = [&] {
    ResetDialog::Show([&](bool reset) { told.push_back(reset); });
    robot.WaitFor("ResetDialog/Reset");
    robot.Wait(1);
  };
  const auto press = [&](const char* button) { robot.WaitFor(button), robot.Press(button), robot.Wait(1); };
  open();
  press("ResetDialog/Reset"), press("ConfirmDialog/Cancel");
  for (auto* answer : {"cancel", "fail"}) {
    LocalSocial::Answer(answer);
    press("ResetDialog/TryAgain");
    if (robot.CanReach("ErrorDialog/Close")) press("ErrorDialog/Close");
    EXPECT_TRUE(robot.CanReach("ResetDialog/TryAgain")) << answer;
  }
  EXPECT_TRUE(told.empty());
  press("ResetDialog/Reset"), press("ConfirmDialog/Confirm");
  robot.WaitGone("ResetDialog");
  EXPECT_EQ(told, std::vector{true});

  open();
  LocalSocial::Answer("Finn");
  press("ResetDialog/TryAgain");
  robot.WaitGone("ResetDialog");
  EXPECT_EQ(told, (std::vector{true, false}));

  open();
  robot.Back();
  robot.WaitGone("ResetDialog");
  EXPECT_EQ(told.size(), 2u) << "neither of them";
}
}
