#include "app/PlayerData.hpp"
#include "engine/time.hpp"
#include "progression/StatisticsManager.hpp"
#include "tests/backend/account.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
namespace {
// Evenings of games, and what would like to open before or after each: n a piece of news, w a wish, s a sale.
struct Evenings {
  const char *name, *wanted, *opened;
};
constexpr Evenings kEvenings[] = {
    {"the first evening is as it was planned", "nws,nws", "nws,nws"},
    {"ten games later it is calm", "-,-,-,-,-,-,-,-,-,-,-,nws", "-,-,-,-,-,-,-,-,-,-,-,n"},
    {"one thing between two games", "n|nn,ws,nw", "n|n,w,n"},
    {"three on an evening", "n|n,n,n,n|n", "n|n,n,n,-|n"},
    {"one question an evening", "n|w,s,w|s", "n|w,-,-|s"},
    {"days between two offers", "s|s,n|s|s|s", "s|-,n|-|s|-"},
};
void FinishGame() {
  auto& games = PlayFabDataStore::statistics()["Classic-Coal-GameCount"];
  ++games;
}
std::string Open(const std::string& wanted) {
  std::string opened;
  for (const char kind : wanted) {
    const auto purpose = kind == 'n' ? Purpose::News : kind == 'w' ? Purpose::Wish : Purpose::Sale;
    if (kind != '-' && Unasked::MayOpen(purpose)) Unasked::HasOpened(purpose), opened += kind;
  }
  return opened.empty() ? "-" : opened;
}
}

TEST(Unasked, OpensSoMuchAndNoMore) {
  for (auto& [name, wanted, opened] : kEvenings) {
    SCOPED_TRACE(name);
    engine::Preferences::DeleteAll();
    PlayerData::BeginAnew();
    PlayFabDataStore::statistics().clear();
    engine::TheClock().SetAhead({});
    std::string all, part;
    for (const char* at = wanted;; ++at) {
      if (*at && *at != ',' && *at != '|') {
        part += *at;
        continue;
      }
      all += Open(std::exchange(part, {}));
      if (!*at) break;
      all += *at;
      *at == ',' ? FinishGame() : engine::TheClock().SetAhead(engine::TheClock().Ahead() + std::chrono::hours(24));
    }
    EXPECT_EQ(all, opened);
  }
}
}
