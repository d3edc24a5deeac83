#include <unistd.h>

#include <fstream>

#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/log.hpp"
#include "base/random.hpp"
#include "base/temporary_folder.hpp"
#include "engine/files.hpp"
#include "engine/preferences.hpp"
#include "engine/window.hpp"
#include "engine/workers.hpp"
#include "engine/world.hpp"
#include "goals/ChallengeManager.hpp"
#include "goals/DailyGoalManager.hpp"
#include "robot/TableRobot.hpp"
#include "table/game/GameContainer.hpp"
#include "tools/bench.hpp"

using namespace cribbage;

namespace tools {
constexpr auto kNoTable = "between games";
static std::string WhatIsShown() {
  const auto* table = engine::TheWorld().FindFirst<GameContainer>();
  if (!table || !table->Board()) return kNoTable;
  return table->IsApplyingMove() ? std::string(Name(table->CurrentApplyingMove()->type)) : "waiting";
}

// The player looks at his hand; hints and the mark of his turn may move for a while.
static void LetThePlayerThink(engine::Window& window) {
  constexpr int kSeconds = 30;
  int drawn = 0;
  const auto play = [&](int seconds) {
    for (int i = 0; i < seconds * 60; ++i) engine::TheWorld().Step(1 / 60.), drawn += window.Draw();
  };
  play(3);
  drawn = 0;
  const double work = Median(1, [&] { play(kSeconds); });
  fmt::print("half a minute of thought draws {} frames and takes {:.3f} % of a processor\n", drawn,
             work / 10 / kSeconds);
}

// As if it had just been paid.
static void UseWhatIsOffered(const engine::Robot& robot) {
  for (auto& [button, type] :
       {std::pair("GoldenHandButton", PowerupType::GoldenHand), {"UndoButton", PowerupType::Undo}})
    if (robot.CanReach(button)) return NotificationManager::PostNotification({}, Notifications::PowerupActivated, type);
}

// What the player's tasks count is stored after most moves.
static void GiveTasks(const std::filesystem::path& folder) {
  engine::Preferences::Open(folder / "preferences.db");
  (new PlayFabManager)->Initialize().Forget();
  for (GoalsSystem* goals :
       {static_cast<GoalsSystem*>(new ChallengeManager), static_cast<GoalsSystem*>(new DailyGoalManager)}) {
    goals->Initialize().Forget();
    goals->Activate();
  }
  DailyGoalManager::Shared()->ActivateGoal(*DailyGoalManager::GoalById("day_extralong_fifteens"));
}

static double MemoryUsed() {
  std::ifstream pages("/proc/self/statm");
  double all = 0, resident = 0;
  pages >> all >> resident;
  return resident * double(sysconf(_SC_PAGESIZE)) / 0x1p20;
}

void BenchTable(const std::string& driver, bool withGoals) {
  Log::SetListener([](LogKind, const std::string&) {}, LogKind::Error);
  engine::Window window({.width = 1280, .height = 800, .hidden = true, .driver = driver});
  engine::Robot robot;
  const base::TemporaryFolder folder;
  engine::SetDataFolder(folder.path);
  TableRobot::StartServices();
  if (withGoals) GiveTasks(folder.path);
  TableRobot player(robot);
  Rng().Seed(7);
  PlayFabDataStore::unlockedItems() = {"locked.undo", "locked.goldenhand"};
  const auto board = GameBoard::BoardWithConfiguration(GameConfiguration(GameMode::Classic));
  AppController::StartGame(board);
  player.PlayUntil([&] { return board->stage == GameStage::PlayCards && board->IsMyTurn(); });
  LetThePlayerThink(window);
  std::map<std::string, std::vector<double>> frames;
  double memory = 0;
  for (long i = 0; AppController::ActiveGame() == board; ++i) {
    if (i % 15 == 0) player.Act();
    if (i % 40 == 0) UseWhatIsOffered(robot);
    bool drawn = false;
    const double work = Median(1, [&] { engine::TheWorld().Step(1 / 60.), drawn = window.Draw(); });
    engine::WaitForWorkers(std::chrono::milliseconds(std::max(0, 16 - int(work))));  // as long as a real frame lasts
    if (i % 100 == 0) memory = std::max(memory, MemoryUsed());
    if (!drawn) continue;
    const auto shown = WhatIsShown();
    if (shown != kNoTable) frames["at the table"].push_back(work);
    frames[shown].push_back(work);
  }
  fmt::print("{}, 1280x800: up to {:.0f} MiB of memory, and the frames of a whole game that draw something\n",
             window.Driver(), memory);
  for (auto& [shown, times] : frames) PrintFrames(shown.c_str(), times);
}
}
