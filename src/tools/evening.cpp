#include "robot/Evening.hpp"

#include "base/log.hpp"
#include "base/temporary_folder.hpp"
#include "engine/time.hpp"
#include "engine/window.hpp"
#include "tools/command.hpp"
#include "tools/page.hpp"

namespace cribbage {
// What a player has seen, a row for each game.
class Album {
 public:
  void Take(const Evening::Moment& moment) {
    const int minutes = int(moment.time) / 60, seconds = int(moment.time) % 60;
    if (moment.game != game || left + kWidth > kPageWidth) left = 0, top = page.h;
    game = moment.game;
    page.pixels.resize(size_t(page.w) * size_t(page.h = top + kRow), kPaper);
    const auto what = moment.opened.empty() ? "(lobby)" : fmt::format("{}", fmt::join(moment.opened, ", "));
    tools::Write(page, fmt::format("{}  {}:{:02}  {}", game, minutes, seconds, what), left, top);
    tools::Paste(page, engine::Shrunk(window.Capture(), float(kWidth) / 1920), left, top + tools::kCaption);
    left += kWidth + kGap;
  }
  void Save(const std::string& file) const { engine::SavePng(page, file); }

 private:
  static constexpr int kWidth = 560, kHeight = kWidth * 9 / 16, kGap = 8, kRow = kHeight + tools::kCaption + kGap,
                       kPageWidth = 6 * (kWidth + kGap);
  static constexpr uint32_t kPaper = 0xff202020;
  engine::Window window{{.width = 1920, .height = 1080, .hidden = true, .driver = "software"}};
  engine::Bitmap page{kPageWidth, 0};
  size_t game = 0;
  int left = 0, top = 0;
};
}

COMMAND(evening, "evening OUT.png [--games N]",
        "a new player's first ten games; a sheet of all that opens by itself on the way") {
  using namespace cribbage;
  const long games = arguments.Number("--games", 10);
  if (arguments.Count() != 1) throw tools::UsageError("A file is needed");
  const TemporaryFolder folder;
  Log::SetListener(Log::ToTerminal, LogKind::Error);
  Album album;
  Evening evening({"--data", folder.path, "--seed", "1", "--video", "watched"});
  evening.sees = [&](auto& moment) { album.Take(moment); };
  evening.PlayGames(size_t(games));
  album.Save(arguments[0]);
  fmt::print("{}", evening.Story());
  return 0;
}
