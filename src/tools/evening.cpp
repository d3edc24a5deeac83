#include "robot/Evening.hpp"

#include "base/log.hpp"
#include "base/temporary_folder.hpp"
#include "engine/childrun.hpp"
#include "engine/window.hpp"
#include "tools/command.hpp"
#include "tools/page.hpp"

namespace cribbage {
namespace {
// What a player has seen, a row for each game.
class Album {
 public:
  void Take(const Evening::Moment& moment) {
    const int minutes = int(moment.time) / 60, seconds = int(moment.time) % 60;
    if (moment.game != game || left + kWidth > kPageWidth) left = 0, top = page.h;
    game = moment.game;
    page.pixels.resize(size_t(page.w) * size_t(page.h = top + kRow), kPaper);
    const auto what = moment.opened.empty() ? "(lobby)" : fmt::format("{}", fmt::join(moment.opened, ", "));
    tools::Write(page, fmt::format("{}  {}:{:02}  {}", game, minutes, seconds, what), left, top, kWidth);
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

// Whom the game meets, by the buttons that he presses. The last two have played before.
const std::map<std::string, Evening::Screens> kPeople{
    {"newcomer", {}},
    {"expert", {"ShowConfig", "FTUEQuestion/OptOutButton", "Ways/PlayAgain"}},
    {"regular", {}},
    {"returner", {"AndroidPanel/Facebook", "ReviewRequestPanel/Rate"}}};
}
}

COMMAND(evening, "evening OUT.png [--as newcomer|expert|regular|returner] [--games N] [what ./play takes]",
        "somebody's first ten games; a sheet of all that opens by itself on the way") {
  using namespace cribbage;
  const auto person = kPeople.find(arguments.Option("--as", "newcomer"));
  const auto games = size_t(arguments.Number("--games", 10));
  if (arguments.Count() < 1 || person == kPeople.end()) throw tools::UsageError("A file and somebody are needed");
  const auto more = arguments.ForTheGame(1);
  const TemporaryFolder account, device, otherDevice;
  Log::SetListener(Log::ToTerminal, LogKind::Error);
  const auto visit = [&](const TemporaryFolder& data, const std::string& days) {
    std::vector<std::string> words{"--data", data.path, "--backend", account.path, "--video", "watched"};
    words.insert(words.end(), {"--login", "Ann", "--ahead", days, "--seed", days == "0d" ? "1" : "2"});
    words.insert(words.end(), more.begin(), more.end());
    return Evening(words, person->second);
  };
  const bool changesPhone = person->first == "returner", comesBack = changesPhone || person->first == "regular";
  if (comesBack)
    engine::ChildRun([&] {
      auto before = visit(changesPhone ? otherDevice : device, "0d");
      before.PlayGames(games);
      return before.Story();
    }).Result();
  Album album;
  auto evening = visit(device, changesPhone ? "7d" : comesBack ? "1d" : "0d");
  evening.sees = [&](auto& moment) { album.Take(moment); };
  evening.PlayGames(games);
  album.Save(arguments[0]);
  fmt::print("{}", evening.Story());
  return 0;
}
