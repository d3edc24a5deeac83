#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/temporary_folder.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "core/ai/ComputerPlayer.hpp"
#include "core/ai/CribPlayerDataDriven.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "engine/files.hpp"
#include "engine/preferences.hpp"
#include "opponents/AILevelSelector.hpp"
#include "opponents/AIProfileStore.hpp"
#include "opponents/ZentoSkillHelper.hpp"
#include "tests/core/rules/BoardSetup.hpp"

namespace cribbage {
class Opponents : public testing::Test {
 protected:
  Opponents() {
    engine::SetDataFolder(folder.path);
    engine::Open("AILevelSelector");
    VariableManager::remoteValue = [this](const std::string& key) {
      return variables.contains(key) ? &variables[key] : nullptr;
    };
  }
  std::string PlayerFor(int difficulty, GameMode mode = GameMode::Classic) {
    auto board = NewBoard(mode);
    board->configuration.difficulty = difficulty;
    return AILevelSelector::SharedInstance().GetPlayer(*board)->playerType();
  }
  void Login(Json delivered) {
    variables = std::move(delivered);
    AILevelSelector::SharedInstance();
    NotificationManager::PostNotification(Notifications::PlayfabLogin);
  }
  const std::vector<std::string>& ShippedFiles() { return AILevelSelector::SharedInstance().DDAIFiles(); }
  TemporaryFolder folder;
  Json variables = Json::object();
};

TEST_F(Opponents, ComeFromTheTable) {
  EXPECT_EQ(PlayerFor(3), "Legacy AI 3 level");
  EXPECT_EQ(PlayerFor(0), "Legacy AI 1 level");
  AIProfileStore::LoadStatic(ShippedFiles());
  Login({{"AI_DifficultyTable", "[100,200,300]"}});
  EXPECT_EQ(PlayerFor(2), "Easy");
  EXPECT_EQ(PlayerFor(9), "Medium");
  auto first = New<FirstGameBoard>(GameConfiguration(GameMode::Classic));
  EXPECT_EQ(AILevelSelector::SharedInstance().GetPlayer(*first)->playerType(), "Legacy AI 1 level");
  Login({{"AI_DifficultyTable", "[100,200,300]"}, {"AI_DifficultyTable_CompletedTutorial", "[4,4]"}});
  EXPECT_EQ(PlayerFor(2), "Legacy AI 4 level");
  PlayFabManager::SetFlag("tutorialSkipped", true);
  EXPECT_EQ(PlayerFor(2), "Easy");
}

TEST_F(Opponents, WithoutAProfileTheRuleBasedPlayerPlays) {
  Login({{"AI_DifficultyTable", "[100,200,300]"}});
  EXPECT_EQ(PlayerFor(3), "Legacy AI 3 level");
}

TEST_F(Opponents, AreRandomEveryNthGame) {
  variables = {{"randomAIGameFrequency", 3}};
  auto board = NewBoard();
  EXPECT_TRUE(AILevelSelector::SharedInstance().GetPlayer(*board));
  EXPECT_TRUE(board->properties.isRandomAiGame);
}

TEST_F(Opponents, AFaultyProfileDoesNotStopTheGame) {
  auto board = BoardInPlay("9C,2D", "AC,AD");
  board->computerPlayer = New<CribPlayerDataDriven>(std::make_shared<DataAIProfile>(), "Empty");
  EXPECT_TRUE(AILevelSelector::GetBestMove(*board));
}

TEST_F(Opponents, ProfilesAreCopiedUntilAllAreThere) {
  using engine::Preferences;
  const auto copies = folder.path / AIProfileStore::DDAIFolderPath;
  AIProfileStore::LoadStatic({"ai/Easy.json", "ai/Missing.json"});
  EXPECT_FALSE(Preferences::Has(AIProfileStore::PrepareDDAIDataKey));
  EXPECT_TRUE(AIProfileStore::Loaded().FromName("Easy"));
  AIProfileStore::LoadStatic(ShippedFiles());
  EXPECT_EQ(Preferences::Int(AIProfileStore::PrepareDDAIDataKey), 1);
  EXPECT_EQ(AIProfileStore::Loaded().GetData(6).name, "Expertlike");
  std::filesystem::remove(copies / "Easy.json");
  AIProfileStore::LoadStatic(ShippedFiles());
  EXPECT_FALSE(std::filesystem::exists(copies / "Easy.json"));
  engine::WriteFile(copies / "Medium.json", "{ cut off");
  AIProfileStore::LoadStatic(ShippedFiles());
  EXPECT_TRUE(AIProfileStore::Loaded().FromName("Medium"));
}

TEST_F(Opponents, TeachThePlayersRating) {
  EXPECT_EQ(ZentoSkillHelper::GetPlayerRating(), SkillRating());
  auto board = NewBoard();
  board->computerPlayer = New<ComputerPlayer>(3);
  board->currentScores = {121, 90};
  ZentoSkillHelper::UpdatePlayerSkill(*board);
  const auto won = ZentoSkillHelper::GetPlayerRating();
  EXPECT_GT(won.mean, 25);
  EXPECT_LT(won.standardDeviation, 25 / 3.);
  PlayFabManager::UpdateCachedUserDataEntry("ZentoSkill", "[30.5,2.1]");
  EXPECT_EQ(ZentoSkillHelper::GetPlayerRating(), (SkillRating{30.5, 2.1}));
  board->computerPlayer = New<CribPlayerDataDriven>(std::make_shared<DataAIProfile>(), "Unknown");
  ZentoSkillHelper::UpdatePlayerSkill(*board);
  EXPECT_EQ(ZentoSkillHelper::GetPlayerRating(), (SkillRating{30.5, 2.1}));
  PlayFabManager::UpdateCachedUserDataEntry("ZentoSkill", "[30.5]");
  EXPECT_EQ(ZentoSkillHelper::GetPlayerRating(), SkillRating());
}
}
