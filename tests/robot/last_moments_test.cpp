#include <gtest/gtest.h>

#include <thread>

#include "app/AppController.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/temporary_folder.hpp"
#include "core/ai/CribPlayerRandom.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/childrun.hpp"
#include "goals/achievements/AchievementsDataManager.hpp"
#include "robot/Evening.hpp"
#include "services/desk/account.hpp"
#include "services/desk/own.hpp"

namespace cribbage {
using Folder = std::filesystem::path;

// The program runs on this phone, until `live` ends it without a word to it.
static std::string Live(const Folder& phone, const std::function<std::string(Evening&)>& live) {
  return engine::ChildRun([&] {
           Log::SetListener([](LogKind, const std::string&) {});
           Evening evening({"--data", phone, "--video", "none"});
           return live(evening);
         })
      .Result();
}
static void WaitForLobby() {
  engine::Robot robot;
  while (AppController::State() != ApplicationState::MainMenu)
    robot.Wait(1 / 60.), std::this_thread::sleep_for(std::chrono::milliseconds(1));
}
static void WinAndDie(double later, bool accountsAreAway) {
  WaitForLobby();
  engine::Robot robot;
  robot.Wait(5);
  if (accountsAreAway) services::TheBackend().SetFaults({{services::BackendFault::Unreachable}});
  const auto board = GameBoard::BoardWithConfiguration(GameConfiguration(GameMode::Classic));
  board->currentScores = {120, 30}, board->previousScores = {119, 29};
  AppController::StartGame(board);
  TableRobot(robot).PlayUntil([&] { return board->IsGameOver(); });
  robot.Wait(later);
}
static std::string Earned(Evening& evening) {
  WaitForLobby();
  evening.Linger(30);
  Json earned;
  services::OwnDesk().Administer([&](services::Ledger& ledger) {
    const services::Account player(ledger, PlayFabManager::PlayFabId());
    earned = {{"statistics", player.Statistics()}, {"balances", player.Balances()}};
    earned["skill"] = player.Value("ZentoSkill", services::Writer::Client).value_or("");
  });
  earned["achievements"] = ToJson(AchievementsDataManager::Data());
  return earned.dump();
}

TEST(LastMoments, EarnTheSameWheneverTheGameIsSwitchedOff) {
  const TemporaryFolder folder;
  const Folder home = folder.path / "home";
  Live(home, [](Evening& evening) { return evening.PlayGames(2), evening.Linger(30), ""; });
  struct Row {
    const char* name;
    double seconds;
    bool accountsAreAway = false, diesAgain = false;
  };
  Json watched;
  for (auto& row : {Row{"watched to its end", 60},
                    {"while the last pegs move", 0},
                    {"before the music", 1},
                    {"and again at the next start", 0, false, true},
                    {"without the accounts", .5, true}}) {
    SCOPED_TRACE(row.name);
    const Folder phone = folder.path / row.name;
    std::filesystem::copy(home, phone, std::filesystem::copy_options::recursive);
    Live(phone, [&](auto&) { return WinAndDie(row.seconds, row.accountsAreAway), ""; });
    if (row.diesAgain) Live(phone, [](auto&) { return WaitForLobby(), ""; });
    const Json earned = *ParseJson(Live(phone, Earned));
    if (watched.is_null()) watched = earned;
    EXPECT_EQ(Json::diff(watched, earned), Json::array());
  }
}

// The trophies are read a moment after the start.
TEST(LastMoments, AHandCountsForTheTrophiesWheneverItsRoundIsSwitchedOff) {
  const TemporaryFolder folder;
  const Folder home = folder.path / "home";
  Live(home, [](Evening& evening) { return evening.PlayGames(2), evening.Linger(30), ""; });
  const auto handsOfEight = [](const Folder& phone) {
    return ParseJson(Live(phone, Earned))->at("achievements").at("exact").at("trackingState").get<int>();
  };
  const int before = handsOfEight(home);
  for (auto& [name, seconds] : {std::pair{"at its summary", 30.}, {"while its crib is counted", 0.}}) {
    const Folder phone = folder.path / name;
    std::filesystem::copy(home, phone, std::filesystem::copy_options::recursive);
    Live(phone, [seconds](auto&) {
      WaitForLobby();
      engine::Robot robot;
      robot.Wait(5);
      const auto board = GameBoard::BoardWithConfiguration(GameConfiguration(GameMode::Classic));
      while (board->stage != GameStage::CountCards) board->ApplyMove(New<CribPlayerRandom>()->GetBestMove(*board));
      board->playerHands[0] = New<CardCollection>("6C,7D,8S,9H"), board->topCard = PlayingCard::Create("KC");
      AppController::StartGame(board);
      TableRobot(robot).PlayUntil([&] { return board->stage == GameStage::CountDone; });
      return robot.Wait(seconds), "";
    });
    EXPECT_EQ(handsOfEight(phone), before + 1) << name;
  }
}
}
