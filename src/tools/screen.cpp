#include <thread>

#include "app/AppController.hpp"
#include "base/log.hpp"
#include "base/temporary_folder.hpp"
#include "engine/screen.hpp"
#include "engine/time.hpp"
#include "engine/world.hpp"
#include "robot/TableRobot.hpp"
#include "start/ScreenAtStart.hpp"
#include "start/StartOptions.hpp"
#include "tools/command.hpp"

COMMAND(
    screen, "screen NAME[:WORD] OUT.png [--size WxH] [--at SECONDS] [--data FOLDER] [WORDS]",
    "starts the game as a new player would, opens a screen above the lobby and draws it; without a name: the lobby. "
    "More words start the game as they do for ./play") {
  using namespace cribbage;
  int width = 1920, height = 1080;
  if (std::sscanf(arguments.Option("--size", "1920x1080").c_str(), "%dx%d", &width, &height) != 2)
    throw tools::UsageError("--size needs 1280x800");
  const double seconds = std::strtod(arguments.Option("--at", "2.5").c_str(), nullptr);
  const TemporaryFolder folder;
  const std::string data = arguments.Option("--data", folder.path);
  if (arguments.Count() < 1) throw tools::UsageError("A file is needed");
  Log::SetListener(Log::ToTerminal, LogKind::Error);
  std::vector<std::string> words{"--data", data};
  if (arguments.Count() > 1) words.insert(words.end(), {"--open", arguments[0]});
  for (size_t i = 2; i < arguments.Count(); ++i) words.push_back(arguments[i]);
  engine::Robot robot;
  engine::TheScreen().Resize(width, height);
  StartOptions(words).Apply();
  engine::TheWorld().Load("Loading").Forget();
  const auto isThere = [&] {
    return arguments.Count() > 1 ? !HasScreenAtStart() : AppController::State() == ApplicationState::MainMenu;
  };
  // What comes over the network needs real time.
  const auto wait = [&](double time) {
    for (; time > 0; time -= .1) robot.Wait(.1), std::this_thread::sleep_for(std::chrono::milliseconds(20));
  };
  for (double end = 400; !isThere(); wait(.25)) {
    for (auto* button : {"PlayAsGuest", "FTUEQuestion/OptOutButton", "Entries/MainMenu", "MenuButton"})
      if (robot.CanReach(button)) {
        robot.Press(button);
        break;
      }
    if (engine::TheClock().Now() > end) robot.WaitUntil([] { return false; }, 0);
  }
  wait(seconds);
  robot.Picture(arguments[std::min<size_t>(arguments.Count() - 1, 1)], width, height);
  return 0;
}
