#include <gtest/gtest.h>

#include "app/TestFlightUtility.hpp"
#include "cloud/variables/Experiments.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
static Json cloud = Json::object();

class Variables : public testing::Test {
 protected:
  Variables() {
    VariableManager::remoteValue = [](const std::string& key) { return cloud.contains(key) ? &cloud[key] : nullptr; };
  }
};

TEST_F(Variables, KeysAreTheCloudsOwn) {
  const std::pair<int, const char*> rows[] = {{0, "levelsTableID"},
                                              {11, "store.main"},
                                              {28, "tournamentConfigId"},
                                              {57, "tournamentCrownConfigId"},
                                              {64, "store.main.expanded"},
                                              {117, "handPresentDurationPlayer"},
                                              {159, "HackDisableAdsIfSubsNotInitialized"},
                                              {160, "160"}};
  for (auto& [number, key] : rows)
    EXPECT_EQ(ABTestPredefinedVariableExtensions::Name(ABTestPredefinedVariable(number)), key);
  EXPECT_EQ(NamesOf(ABTestPredefinedVariable{}).Members().size(), 160u);
}

TEST_F(Variables, TheCloudAnswersElseTheDefault) {
  EXPECT_EQ(VariableManager::Int(Variable::TutorialGameCount), 1);
  EXPECT_EQ(VariableManager::GetVariable(Variable::TutorialGameCount, 4), 4);
  cloud["tutorialGameCount"] = 3;
  EXPECT_EQ(VariableManager::Int(Variable::TutorialGameCount), 3);
  cloud["tutorialGameCount"] = "many";
  EXPECT_EQ(VariableManager::Int(Variable::TutorialGameCount), 1);
  EXPECT_EQ(VariableManager::Text(Variable::GamePegSpritesID), "whiteAndYellow");
  EXPECT_FLOAT_EQ(VariableManager::Float(Variable::AppStoreNetRevenuePercent), .85f);
  EXPECT_TRUE(VariableManager::Bool(Variable::FreeStoreEnabled));
}

TEST_F(Variables, TestersValuesCountInDebugBuilds) {
  engine::Preferences::Set("DebugABTestSave",
                           std::string(R"([{"variableName": "cardFrontID", "variableType": 2, "value": "Bold"}])"));
  EXPECT_TRUE(VariableManager::SetABTestDataContainer({"tutorialGameCount", AbTestVariableType::String, "2"}));
  EXPECT_FALSE(VariableManager::SetABTestDataContainer({"tutorialGameCount", AbTestVariableType::Int, 2}));
  VariableManager::SetABTestDataContainer({"UndoForAdsCount", AbTestVariableType::Int, 3});
  VariableManager::SetABTestDataContainer({"UndoForAdsEnable", AbTestVariableType::Bool, "true"});
  VariableManager::SetABTestDataContainer({"GameBoardId", AbTestVariableType::String, 7});
  EXPECT_EQ(UITestVariableHolder::CardFrontID(), "Default");
  TestFlightUtility::SetIsTestFlightBuildOverride(true);
  EXPECT_EQ(UITestVariableHolder::CardFrontID(), "Bold");
  cloud["tutorialGameCount"] = 3;
  EXPECT_EQ(VariableManager::Int(Variable::TutorialGameCount), 1);  // set as text
  EXPECT_EQ(VariableManager::Int(Variable::UndoForAdsCount), 3);
  EXPECT_TRUE(VariableManager::Bool(Variable::UndoForAdsEnable));
  EXPECT_EQ(VariableManager::Text(Variable::GameBoardId), "");
  VariableManager::RemoveItem("UndoForAdsCount");
  EXPECT_EQ(VariableManager::Int(Variable::UndoForAdsCount), 0);
  EXPECT_EQ(ParseJson(engine::Preferences::Text("DebugABTestSave"))->size(), 4u);
}

TEST_F(Variables, ListsFallBackWhenDamaged) {
  const auto read = [](const Json& value) {
    cloud["AI_DifficultyTable"] = value;
    return ABTestVariableHelper::GetArrayValueFromABTestVariable(Variable::AiDifficultyTable, {9});
  };
  EXPECT_EQ(read("[1, 2, 3]"), (std::vector{1, 2, 3}));
  for (auto* damaged : {"", "[]", "[1, 2", "null", "x", "[1, \"a\"]"}) EXPECT_EQ(read(damaged), std::vector{9});
}

TEST_F(Variables, TheFirstGameStartsWhereTheExperimentSays) {
  EXPECT_EQ(FTUEABTest::FTUEStartScoreCount(75), std::pair(75, 74));
  cloud["tutorialGameStartScoreCount"] = 0;
  EXPECT_EQ(FTUEABTest::FTUEStartScoreCount(75), std::pair(0, 0));
  cloud["storeDismiss_PromoOrder"] = "[Club,, Offer]";
  EXPECT_EQ(AB_StoreDismissPromoOrder::GetVariable(), (std::vector<std::string>{"Club", "", "Offer"}));
}
}
