#include <gtest/gtest.h>

#include "app/AppController.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/TestFlightUtility.hpp"
#include "base/temporary_folder.hpp"
#include "cloud/variables/ABTestConfig.hpp"
#include "debug/DebugConsole.hpp"
#include "debug/DebugInputField.hpp"
#include "debug/DebugListener.hpp"
#include "debug/LogText.hpp"
#include "engine/preferences.hpp"
#include "engine/robot.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
static std::vector<std::string> terminal;

struct Console : testing::Test {
  Console() {
    TestFlightUtility::SetIsTestFlightBuildOverride(true);
    Log::SetListener([](LogKind, const std::string& line) { terminal.push_back(line); }, LogKind::Error);
  }
  ~Console() override { DebugListener::Stop(); }
};

TEST_F(Console, KeepsTheNewestLinesInTheirColours) {
  DebugListener::Start();
  LogDebug("nothing");
  LogInfo("a {}", "<html>");
  LogWarning("b");
  EXPECT_EQ(DebugListener::Console(), "<color=white>INFO: a ‹html></color>\n<color=yellow>WARNING: b</color>\n");
  EXPECT_EQ(DebugListener::ErrorCount(), 0);
  LogError("c");
  EXPECT_EQ(DebugListener::ErrorCount(), 1);
  EXPECT_TRUE(DebugListener::Statements().back().text.starts_with("<color=red>ERROR: c\nat "));
  EXPECT_EQ(terminal, std::vector<std::string>{"c"}) << "the listener before hears what it wanted to, and no more";

  DebugListener::Clear();
  const int frame = int(std::strlen("<color=white>INFO: </color>"));
  for (int i = 0; i < 3; ++i) LogInfo("{}", std::string(size_t(5000 - frame), 'x'));
  EXPECT_EQ(DebugListener::Statements().size(), 2u);
  LogInfo("{}", std::string(10000, 'x'));
  EXPECT_EQ(DebugListener::Console(), "");
  LogInfo("after");
  EXPECT_EQ(DebugListener::Statements().size(), 1u);
}

TEST_F(Console, HearsWorkersAndWhatGoesWrongWhileItTells) {
  DebugListener::Start();
  int told = 0;
  const auto entries = DebugListener::onNewLogEntry.Subscribe([&] {
    ++told;
    throw std::runtime_error("a page that fails");
  });
  LogInfo("one");
  EXPECT_EQ(told, 1);
  EXPECT_EQ(DebugListener::Statements().size(), 2u) << "its error is kept, but not told";
  std::thread([] { LogInfo("from a worker"); }).join();
  EXPECT_EQ(told, 1);
  RunFor(.1);
  EXPECT_EQ(told, 2);
}

TEST_F(Console, IsThereForTestersOnly) {
  TestFlightUtility::SetIsTestFlightBuildOverride(false);
  DebugListener::Start();
  LogError("nobody keeps this");
  DebugConsole::Show("General");
  engine::Open("DebugButton");
  RunFor(.1);
  EXPECT_EQ(DebugListener::Console(), "");
  EXPECT_FALSE(engine::TheWorld().Find("DebugConsole"));
  EXPECT_FALSE(engine::TheWorld().Find("DebugButton"));
}

TEST_F(Console, OpensTheTabThatWasOpenLastAndLogsWhatAKeyCantDo) {
  DebugListener::Start();
  engine::Robot robot;
  LocalUserSettings::lastSelectedTabPanel.Set("NoSuchTab");
  auto& screen = engine::TheWorld().Add("Screen");
  screen.Add<Canvas>();
  engine::Make("DebugButton", screen);
  LogError("before");
  robot.Wait(.1);
  EXPECT_EQ(robot.Find("Errors/Count")->Get<Label>()->text, "1");
  robot.Press("DebugButton");
  robot.WaitFor("DebugABTestTab");
  EXPECT_EQ(DebugListener::ErrorCount(), 0);
  robot.Press("TabButtons/General");
  robot.WaitFor("DebugConsoleGeneralTab");
  const auto* page = robot.Find("DebugConsoleGeneralTab");
  robot.Press("SetGameOver");
  robot.Wait(.1);
  EXPECT_NE(DebugListener::Console().find("ERROR: SetGameOver: there is no table with a game"), std::string::npos);
  robot.Press("TabButtons/Variables");
  robot.Wait(.1);
  EXPECT_FALSE(robot.Find("DebugConsoleGeneralTab"));
  robot.Press("TabButtons/General");
  robot.Wait(.1);
  EXPECT_EQ(robot.Find("DebugConsoleGeneralTab"), page) << "each page is made once";
  robot.Press("DebugConsole/Close");
  robot.WaitGone("DebugConsole");
  robot.Press("DebugButton");
  robot.WaitFor("DebugConsoleGeneralTab");
}

TEST_F(Console, ShowsInAFieldWhatCounts) {
  engine::Robot robot;
  auto& screen = engine::TheWorld().Add("Screen");
  screen.Add<Canvas>();
  auto& field = engine::Make<DebugInputField>("ToolValue", screen);
  std::string value = "3";
  field.Setup([&] { return value; },
              [&](const std::string& text) {
                if (text == "34x") throw std::invalid_argument("no number");
                value = text;
              });
  robot.Press("ToolValue/Field");
  robot.Type("4");
  engine::TheInput().Press(engine::Key::Enter);
  robot.Wait(.1);
  EXPECT_EQ(value, "34");
  robot.Press("ToolValue/Field");
  robot.Type("x");
  engine::TheInput().DropFocus();  // by a tap elsewhere
  robot.Wait(.1);
  EXPECT_EQ(field.Text(), "34");
  EXPECT_EQ(field.Number(), 34);
}

TEST_F(Console, WipesTheDeviceButForTheTitleThatItAsks) {
  const TemporaryFolder folder;
  engine::Preferences::Open(folder.path / "preferences.db");
  LocalUserSettings::lastPlayFabTitleId.Set("cribbage-dev");
  engine::Preferences::Set("another", 1);
  AppController::ResetApplication(/*keepsTitle=*/true);
  engine::Preferences::Open(folder.path / "preferences.db");
  EXPECT_EQ(engine::Preferences::Keys(), std::vector<std::string>{"lastPlayFabTitleId"});
}

TEST_F(Console, SetsVariablesAloneAndInBundles) {
  using Variable = ABTestPredefinedVariable;
  engine::Robot robot;
  DebugConsole::Show("Variables");
  robot.WaitFor("DebugABTestTab");
  const auto choose = [&](const char* list, const std::string& option) {
    auto* choice = robot.Find(list)->Get<DropDown>();
    choice->Choose(int(std::ranges::find(choice->options, option) - choice->options.begin()));
  };
  choose("VariableNameDropdown", "tutorialGameCount");
  choose("VariableTypeDropdown", "Int");
  robot.Press("VariableValueInputField");
  robot.Type("many");
  robot.Press("SetNewVariableButton");
  EXPECT_FALSE(VariableManager::HasDataKey("tutorialGameCount")) << "no number";
  robot.Find("VariableValueInputField")->Get<TextField>()->SetText("7");
  robot.Press("SetNewVariableButton");
  EXPECT_EQ(VariableManager::Int(Variable::TutorialGameCount), 7);
  EXPECT_EQ(VariableManager::GetVariable(Variable::TutorialGameCount, 2.5f), 2.5f) << "of another type";

  robot.Press("VariableRow/EditValueButton");
  robot.Find("VariableRow/VariableValueInputField")->Get<TextField>()->SetText("9");
  robot.Wait(.5);  // else it counts as a double tap
  robot.Press("VariableRow/SaveCnangesButton");
  EXPECT_EQ(VariableManager::Int(Variable::TutorialGameCount), 9);
  robot.Press("VariableRow/RemoveItemButton");
  robot.Wait(.1);
  EXPECT_FALSE(VariableManager::HasDataKey("tutorialGameCount"));
  EXPECT_FALSE(robot.Find("VariableRow"));
}

TEST(KnownValues, AreAddedOnceAndKeepWhatAReplyLacks) {
  KnownValues::Add("GameBoardId", "oak");
  KnownValues::Add("GameBoardId", "oak");
  ABTestConfig::Values reply;
  reply["store.main"] = {"a"};
  reply["GameBoardId"] = {"ash", "oak"};
  KnownValues::Merge(reply);
  EXPECT_EQ(ToText(KnownValues::All()), R"({"GameBoardId":["oak","ash"],"store.main":["a"]})");
}

TEST(KnownValues, TellTheirType) {
  using enum AbTestVariableType;
  const std::pair<const char*, AbTestVariableType> rows[] = {
      {"1", Int},     {"-5", Int},     {"1.5", Float}, {"99999999999", Float}, {"true", Bool},
      {"True", Bool}, {"abc", String}, {"", String},   {"1.8.5", String}};
  for (auto& [text, type] : rows) EXPECT_EQ(TypeOfValue(text), type) << text;
}

TEST(LogTexts, BreakOnlyWhatNoLineHolds) {
  EXPECT_EQ(ShownLog("short <b>\nwords"), "short ‹b>\nwords");
  const auto broken = ShownLog(std::string(60, 'x') + " end");
  EXPECT_NE(broken.find("</>"), broken.npos);
  EXPECT_TRUE(broken.ends_with(" end"));
}
}
