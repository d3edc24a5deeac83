#include "services/phone_sheet.hpp"

#include "engine/robot.hpp"
#include "tests/engine/run.hpp"

namespace services {
struct PhoneSheets : testing::Test {
  engine::Robot robot;
  engine::Task<std::string> asked;
  void SetUp() override {
    PhoneSheet::Answers().clear();
    asked = AskPhone({.title = "Sign in", .text = "Who are you?", .buttons = {"Cancel", "Continue"}});
  }
  void TearDown() override { PhoneSheet::Answers().clear(); }
  std::string Answer() {
    robot.WaitUntil([this] { return asked.Done(); }, 5);
    return asked.Result();
  }
};

TEST_F(PhoneSheets, AnswerWithTheButtonThatWasPressed) {
  robot.WaitFor("PhoneMainButton");
  robot.Press("PhoneMainButton");
  EXPECT_EQ(Answer(), "Continue");
  EXPECT_FALSE(robot.Find("PhoneSheet"));
}
TEST_F(PhoneSheets, TakeTheBackKeyAsTheFirstButton) {
  robot.Wait(1);
  robot.Back();
  EXPECT_EQ(Answer(), "Cancel");
}
TEST_F(PhoneSheets, PressTheirOwnButtonsWhenTold) {
  PhoneSheet::Answers() = {"Pay", "Continue"};
  EXPECT_EQ(Answer(), "Continue");
}
TEST_F(PhoneSheets, StayWhenTheSceneChangesAndTheGameStands) {
  engine::TheWorld().makeScene = [](auto& name) { return std::make_unique<engine::Object>(name); };
  engine::TheWorld().Load("Another").Forget();
  engine::TheClock().SetScale(0);
  robot.Wait(1);
  robot.Press("PhoneButton");
  EXPECT_EQ(Answer(), "Cancel");
  engine::TheClock().SetScale(1);
}
}
