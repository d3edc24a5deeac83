#include "start/StartOptions.hpp"

#include <gtest/gtest.h>

#include "engine/robot.hpp"
#include "engine/world.hpp"

namespace cribbage {
TEST(StartOptions, AViewIsShownAgainAndAgain) {
  engine::Robot robot;
  const StartOptions options({"ConfirmDialog"});
  engine::TheWorld().Load(options.Apply()).Forget();
  for (int i = 0; i < 2; ++i) {
    robot.WaitFor("ConfirmDialog/Cancel", 3);
    robot.Press("ConfirmDialog/Cancel");
    robot.WaitGone("ConfirmDialog/Cancel", 3);
  }
  EXPECT_THROW(StartOptions({"ConfirmDialogue"}), std::invalid_argument);
}
}
