#include "engine/robot.hpp"
#include "tests/engine/run.hpp"
#include "ui/widgets/ButtonAids.hpp"
#include "ui/widgets/CountdownTimer.hpp"
#include "ui/widgets/ProgressBar.hpp"

namespace cribbage {
using namespace std::chrono_literals;

struct CountdownCase {
  std::chrono::milliseconds left;
  bool lessHour;
  const char* text;
};
TEST(Countdowns, ChooseTheirPatternByWhatIsLeft) {
  const CountdownCase cases[] = {
      {29h + 3min, false, "1D:5H"}, {24h, false, "1D:0H"},         {2h + 5min + 9s, false, "2:05:09"},
      {4min + 7s, true, "04M:07S"}, {4min + 7s, false, "0:04:07"}, {59min + 59500ms, true, "59M:59S"},
      {1h, true, "1:00:00"},        {0s, true, "Ready"},           {-5s, false, "Ready"},
  };
  engine::TheClock().Set(engine::Utc(1h));
  for (auto& [left, lessHour, text] : cases) {
    auto& label = engine::TheWorld().Add("countdown").Add<Label>();
    auto& timer = label.Owner().Add<CountdownTimer>();
    timer.isLessHourPattern = lessHour;
    timer.SetTimeRemaining(left);
    engine::TheWorld().Step(0);
    EXPECT_EQ(label.text, text);
  }
}

TEST(Countdowns, RestWhenTheyAreOver) {
  engine::TheClock().Set(engine::Utc(1h));
  auto& timer = engine::TheWorld().Add("countdown").Add<CountdownTimer>();
  timer.SetTimeRemaining(1s);
  RunFor(.9);
  EXPECT_FALSE(timer.DisableUpdate());
  RunFor(.3);
  EXPECT_TRUE(timer.DisableUpdate());
  timer.SetTimeRemaining(1s);
  EXPECT_FALSE(timer.DisableUpdate());
}

TEST(ProgressBars, GrowWithTheirValueEvenBeyondTheEnd) {
  auto& object = engine::Open("ProgressBar");
  auto& bar = engine::Holding<ProgressBar>(object);
  const auto check = [&](float value, bool shown, float width, const char* text) {
    bar.SetProgressBarValue(value, 100);
    EXPECT_EQ(bar.progresBarTransform->ActiveSelf(), shown);
    if (shown) EXPECT_FLOAT_EQ(bar.progresBarTransform->Size().x, width);
    EXPECT_EQ(bar.progressInfoText->text, text);
  };
  const float full = object.Size().x - 16;  // the groove shows at both ends
  check(37.6f, true, .376f * full, "38/100");
  check(0, false, 0, "0/100");
  check(150, true, 1.5f * full, "150/100");
}

TEST(ButtonAids, AButtonMayWorkOnceOnly) {
  for (float again : {0.f, .5f}) {
    Object& root = engine::TheWorld().Add("root");
    root.Add<Canvas>();
    auto& button = root.AddChild("Once").Add<Button>();
    button.Owner().Add<DisableButtonOnClick>().reEnableAfterSeconds = again;
    engine::Robot robot;
    robot.Wait(.1);
    robot.Press("Once");
    EXPECT_FALSE(button.interactable);
    robot.Wait(1);
    EXPECT_EQ(button.interactable, again > 0);
    button.Owner().SetActive(false);
    button.Owner().SetActive(true);
    EXPECT_TRUE(button.interactable);
    root.Destroy();
  }
}
}
