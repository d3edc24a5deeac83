#pragma once
#include "app/AppController.hpp"
#include "base/temporary_folder.hpp"
#include "engine/childrun.hpp"
#include "engine/robot.hpp"
#include "start/StartOptions.hpp"
#include "table/lobby/MainMenuController.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
// Somebody who starts the whole game on a new installation.
struct Newcomer {
  engine::Robot robot;
  void Begin(const std::string& folder, std::vector<std::string> more) {
    more.insert(more.end(), {"--data", folder});
    StartOptions(more).Apply();
    engine::TheWorld().Load("Loading").Forget();
    RunInRealTime([&] { return robot.CanReach("PlayAsGuest"); });
  }
  void PressWhenThere(const char* button) {
    RunInRealTime([&] { return robot.CanReach(button); });
    robot.Press(button);
  }
  void GoToLobby() {
    const auto isThere = [&] { return MainMenuController::hasBeenDisplayed && robot.CanReach("Rail/Menu"); };
    while (!isThere() && !testing::Test::HasFailure())
      RunInRealTime([&] {
        for (auto* button : {"PlayAsGuest", "MenuButton", "Entries/MainMenu", "FTUEQuestion/OptOutButton",
                             "ChallengesDialog/CloseButton"})
          if (robot.CanReach(button)) return robot.Press(button), true;
        return isThere();
      });
    robot.Wait(.2);  // who looks around first sees whether the landlord has something to say
  }

  // One life of the game on this device, which ends without a word to it.
  template <class F>
  static void Live(const std::string& folder, const std::string& login, F live) {
    engine::ChildRun([&] {
      Newcomer player;
      player.Begin(folder, {"--login", login});
      live(player);
      if (testing::Test::HasFailure()) throw std::runtime_error(TheWaits());
      return "";
    }).Result();
  }
};
struct NewInstallation : testing::Test, Newcomer {
  const TemporaryFolder folder;
  void Begin(const std::vector<std::string>& more) { Newcomer::Begin(folder.path, more); }
};
}
