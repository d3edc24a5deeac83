#include <sys/wait.h>

#include "base/log.hpp"
#include "base/temporary_folder.hpp"
#include "engine/world.hpp"
#include "robot/TableRobot.hpp"
#include "services/backend/backend.hpp"
#include "services/relay/launch.hpp"
#include "start/StartOptions.hpp"
#include "tools/child.hpp"
#include "tools/command.hpp"

namespace tools {
using Time = std::chrono::steady_clock;

// Plays without a window, but in real time, as his opponent does.
static void PlayOnline(const std::vector<std::string>& options) {
  cribbage::StartOptions(options).Apply();
  engine::TheWorld().Load("Loading").Forget();
  constexpr double kFrame = 1 / 30.;
  auto next = Time::now();
  const auto pace = engine::TheWorld().frameEnded.Subscribe([&] {
    next += std::chrono::microseconds(int(kFrame * 1e6));
    std::this_thread::sleep_until(next);
  });
  engine::Robot robot(kFrame);
  cribbage::TableRobot player(robot);
  for (;;)
    if (!player.Act()) robot.Wait(1);
}

static int OpenWindow(std::vector<std::string> words) {
  const std::string game = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "cribbage";
  words.insert(words.begin(), game);
  std::vector<char*> arguments;
  for (auto& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  const int process = fork();
  if (process == 0) execv(game.c_str(), arguments.data()), _exit(127);
  return process;
}
}

COMMAND(online, "online [--start Zero|Skunk|DoubleSkunk] [--robot] [--log]",
        "opens two windows that play each other, or one against a robot; back end and relay are their own") {
  const auto start = arguments.Option("--start", "Zero");
  const auto folder = arguments.Option("--play");
  if (arguments.Flag("--log")) base::Log::SetListener(base::Log::ToTerminal, base::LogKind::Info);
  const auto options = [&](const std::string& player, const std::string& backend) {
    return std::vector<std::string>{"--data", backend + "/" + player, "--backend", backend, "--window", "1200x675",
                                    "--open", "opponent:" + start};
  };
  if (!folder.empty()) return tools::PlayOnline(options(fmt::format("robot-{}", getpid()), folder)), 0;

  const bool robot = arguments.Flag("--robot");
  const base::TemporaryFolder backend;
  services::Backend::atStart.folder = backend.path;
  services::LaunchRelay();
  std::optional<tools::Child> opponent;
  if (robot) opponent.emplace(std::vector<std::string>{"online", "--start", start, "--play", backend.path});
  const int first = tools::OpenWindow(options("Ann", backend.path));
  if (!robot) waitpid(tools::OpenWindow(options("Bob", backend.path)), nullptr, 0);
  waitpid(first, nullptr, 0);
  return 0;
}
