#include "app/AppController.hpp"
#include "app/StorageManager.hpp"
#include "base/temporary_folder.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/StatisticsManager.hpp"
#include "robot/GameRecord.hpp"
#include "robot/TableRobot.hpp"
#include "start/StartOptions.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
// From an empty folder, through the real start, to the lobby.
TEST(FirstGame, IsPlayedToItsEndByANewPlayer) {
  const TemporaryFolder folder;
  StartOptions({"--offline", "--data", folder.path, "--seed", "5"}).Apply();
  engine::TheWorld().Load("Loading").Forget();
  engine::Robot robot;
  TableRobot player(robot);
  const GameRecord record;
  RunInRealTime([&] { return robot.CanReach("PlayAsGuest"); });
  robot.Press("PlayAsGuest");
  robot.WaitUntil([] { return AppController::IsActiveGameFirst(); });
  robot.WaitFor("FTUEQuestion/OptInButton");  // without network, too

  const Ptr<GameBoard> board = AppController::ActiveGame();
  std::vector<std::string> starters;
  player.PlayUntil([&] {
    if (board->topCard && board->currentRound > std::ssize(starters)) starters.push_back(board->topCard->Identifier());
    return AppController::State() == ApplicationState::MainMenu;
  });
  EXPECT_EQ(std::max(board->currentScores[0], board->currentScores[1]), 121);
  starters.resize(3);
  EXPECT_EQ(starters, (std::vector<std::string>{"9D", "AC", "7C"}));  // the prepared deals

  FirstGameBoard byTheRules(board->configuration);
  byTheRules.SetExperienced(false);
  record.PlayAgain(byTheRules);
  EXPECT_EQ(byTheRules.currentScores, board->currentScores);

  // Won or lost, it brings the first medal, and a new opponent.
  robot.WaitFor("FTUE_ChallengesDialog/Collect");
  robot.Press("FTUE_ChallengesDialog/Collect");
  robot.WaitFor("FTUE_ChallengesDialog/Play");
  EXPECT_EQ(LeagueManager::CurrentLeague(), LeagueType::Bronze);
  EXPECT_EQ(StatisticsManager::ChallengesCompleted(), 1);
  robot.Press("FTUE_ChallengesDialog/Play");
  robot.WaitFor("LeagueActive/Play");
  EXPECT_EQ(AppController::State(), ApplicationState::ConfigSelection);
}
}
