#pragma once
#include <optional>
#include <string>
#include <vector>

#include "app/StartArguments.hpp"
#include "engine/window.hpp"

namespace cribbage {
// --data DIR, --service ADDRESS, --window WxH, --offline, --speed N, --seed N, --game classic:3, --open SCREEN, a view
// to look at, and what the features add (app/StartArguments.hpp): for tests, the robot and the curious.
struct StartOptions {
  explicit StartOptions(const std::vector<std::string>& words);  // throws for what it doesn't know
  static std::string Help();
  std::string Apply() const;  // names the first scene: an error dialog when the player's data can't be reached

  std::string data, scene = "Loading", gameMode, screen, view;
  std::string service;  // whose accounts it plays with; empty: those of this machine
  int width = 1600, height = 900, difficulty = 0;
  double speed = 1;
  std::optional<uint64_t> seed;  // the same cards each time
  bool offline = false;
  std::vector<std::pair<const StartArgument*, std::string>> features;

 private:
  void Prepare() const;
  void CheckService() const;
};
}
