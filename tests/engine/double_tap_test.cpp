#include "engine/robot.hpp"
#include "engine/screen.hpp"
#include "engine/widgets.hpp"
#include "engine/world.hpp"
#include "tests/engine/run.hpp"

namespace engine {
TEST(DoubleTap, NeverReachesWhatLayBelowAClosedDialog) {
  const auto add = [](const char* name, int layer) -> Button& {
    Object& canvas = TheWorld().Add(name);
    canvas.Add<Canvas>().layer = layer;
    Object& button = canvas.AddChild("Button");
    button.SetSize({200, 100});
    return button.Add<Button>();
  };
  int bought = 0;
  add("Shop", 1).clicked = [&] { ++bought; };
  Button& close = add("Dialog", 2);
  close.clicked = [&] { close.Owner().Parent()->Destroy(); };
  Robot robot;
  robot.Wait(.4);
  const Vec at = close.Owner().Bounds().Center();
  for (int taps = 0; taps < 3; ++taps) robot.PressAt(at);
  EXPECT_FALSE(TheWorld().Find("Dialog"));
  EXPECT_EQ(bought, 0);
  robot.Wait(.3);
  robot.PressAt(at);
  EXPECT_EQ(bought, 1);
}
}
