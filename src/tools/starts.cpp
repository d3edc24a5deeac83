#include <unistd.h>

#include <atomic>

#include "base/log.hpp"
#include "base/random.hpp"
#include "base/temporary_folder.hpp"
#include "engine/parallel.hpp"
#include "tools/child.hpp"
#include "tools/command.hpp"

// Starts the game again and again while something goes wrong, or kills it: the player must always get somewhere.
namespace tools {
namespace {
constexpr int kStartsOfALife = 5;  // on one data folder
struct Outcome {
  int killed = 0, lost = 0;
  std::map<std::string, int> reached;
};

void StartAndKill(const std::string& folder, const std::string& seed, int milliseconds, Outcome& outcome) {
  Child game({"start", "--disturb", seed, "--data", folder});
  usleep(useconds_t(milliseconds) * 1000);
  game.Kill();
  ++outcome.killed;
}
void StartAndReach(const std::string& folder, const std::string& seed, Outcome& outcome) {
  Child game({"start", "--disturb", seed, "--data", folder});
  std::string told, screen;
  while (const auto line = game.Line()) {
    told += "  " + *line + "\n";
    const auto name = line->substr(0, line->find(' '));
    if (screen.empty() && line->ends_with(" ms") && !name.ends_with("Step")) screen = name;
  }
  const int end = game.Wait();
  if (end == 0 && !screen.empty()) {
    ++outcome.reached[screen];
    return;
  }
  ++outcome.lost;
  fmt::print(stderr, "nothing reached, ended with {}: ./tool start --disturb {} --data A_COPY_OF {}\n{}", end, seed,
             folder, told);
}

Outcome Live(int life, int seed) {
  Outcome outcome;
  base::Rng().Seed(uint64_t(seed) << 32 | uint32_t(life));
  base::TemporaryFolder folder;
  for (int i = 0; i < kStartsOfALife; ++i) {
    const auto one = std::to_string(base::Rng().Range(1, 1 << 30));
    if (i + 1 < kStartsOfALife && base::Rng().Range(0, 3) == 0)
      StartAndKill(folder.path, one, base::Rng().Range(0, 700), outcome);
    else
      StartAndReach(folder.path, one, outcome);
  }
  if (outcome.lost) folder.Keep();
  return outcome;
}
}
}

COMMAND(starts, "starts [--runs N] [--seed S]", "starts the game in many bad ways; it must always get somewhere") {
  const int lives = int(arguments.Number("--runs", 100) + 4) / tools::kStartsOfALife;
  const int seed = int(arguments.Number("--seed", 1));
  std::vector<tools::Outcome> outcomes(static_cast<size_t>(lives));
  engine::InParallel(lives, [&](int life) { outcomes[size_t(life)] = tools::Live(life, seed); });
  tools::Outcome all;
  for (auto& one : outcomes) {
    all.killed += one.killed, all.lost += one.lost;
    for (auto& [screen, count] : one.reached) all.reached[screen] += count;
  }
  fmt::print("{} killed, {} got nowhere", all.killed, all.lost);
  for (auto& [screen, count] : all.reached) fmt::print(", {} {}", count, screen);
  fmt::print("\n");
  return all.lost ? 1 : 0;
}
