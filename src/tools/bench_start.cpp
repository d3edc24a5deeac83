#include "app/LocalUserSettings.hpp"
#include "base/temporary_folder.hpp"
#include "engine/preferences.hpp"
#include "tools/bench.hpp"
#include "tools/child.hpp"

namespace tools {
using Times = std::vector<std::pair<std::string, std::vector<double>>>;  // of several starts, by what they told

static void StartOnce(std::vector<std::string> words, Times& times) {
  words.insert(words.begin(), "start");
  Child game(words);
  size_t row = 0;
  while (const auto line = game.Line()) {
    if (!line->ends_with(" ms")) continue;  // what the game complains about
    char name[100];
    double milliseconds = 0;
    std::sscanf(line->c_str(), "%99s %lf", name, &milliseconds);
    if (row == times.size()) times.emplace_back();
    times[row].first = name;
    times[row++].second.push_back(milliseconds);
  }
  if (game.Wait() != 0) throw std::runtime_error("the game crashed");
}

void BenchStart() {
  const base::TemporaryFolder folder;
  Times online, offline, first;
  // The first starts belong to the first-run scene, and warm the machine.
  for (int i = 0; i < 2; ++i) StartOnce({"--data", folder.path}, first);
  engine::Preferences::Open(folder.path / "preferences.db");
  cribbage::LocalUserSettings::SetFTUEFacebookLoginDisplayed(false);  // as whoever plays on
  engine::Preferences::Close();
  for (int i = 0; i < 9; ++i) {
    StartOnce({"--data", folder.path}, online);
    StartOnce({"--data", folder.path, "--offline"}, offline);
  }
  fmt::print("{:45} {:>9} {:>9}\n", "milliseconds", "online", "offline");
  const auto middle = [](std::vector<double> all) {
    std::ranges::sort(all);
    return all[all.size() / 2];
  };
  for (size_t row = 0; row < online.size(); ++row)
    fmt::print("{:45} {:9.1f} {:9.1f}\n", online[row].first, middle(online[row].second), middle(offline[row].second));
}
}
