#include "services/ads/ad_sheet.hpp"

#include "base/archive.hpp"
#include "base/random.hpp"
#include "engine/files.hpp"
#include "engine/property.hpp"
#include "engine/world.hpp"

namespace services {
using namespace engine;
REGISTER(LocalAdSheet)
REGISTER(LocalAdBanner)

static const Json& Programme() {
  static const Json programme =
      ParseJson(ReadFile(AssetPath("config/ads.json")).value_or("")).value_or(Json{{"acts", Json::array()}});
  return programme;
}
// Each is seen once before any comes again; what the game draws isn't touched by it.
static const Json& NextOf(const char* list, size_t& turn) {
  static base::Random dice(uint64_t(TheClock().UtcNow().time_since_epoch().count()));
  const auto& all = Programme().at(list);
  if (turn == 0) turn = size_t(dice.Range(0, int(all.size())));
  return all.at(turn++ % all.size());
}

LocalAdSheet& LocalAdSheet::Open(bool pays) {
  auto& sheet = engine::Open<LocalAdSheet>(pays ? "AdVideo" : "AdInterstitial");
  TheWorld().Keep(sheet.Owner());
  static size_t turn = 0;
  sheet.Fill(NextOf("acts", turn));
  return sheet;
}
// Always the same one, or pictures and checks would depend on luck.
void LocalAdSheet::Sample() { Fill(Programme().at("acts").at(1)); }
void LocalAdSheet::Fill(const Json& next) {
  act = next.at("view").get<std::string>();
  line->text = next.at("line").get<std::string>();
  Make(act, *stage);
}
void LocalAdSheet::FirstFrame() {
  for (auto* button : buttons->GetAllInChildren<Tap>(true)) button->clicked = [this] { Finish(kClosed); };
  if (pays) StartRoutine(EndItself());
}
Routine LocalAdSheet::EndItself() {
  constexpr double kCurtain = 1.2, kPlay = 5;  // the lamps at the edge of the stage count along
  co_await RealSeconds(kCurtain + kPlay);
  Finish(kWatched);
}

static void ShowCard(Object& place, const std::string& card) {
  if (const auto found = FindField(place, "card", Field::Value); found.owner) found.field.read(found.field.at, card);
}
void LocalAdBanner::Enabled() {
  static size_t turn = 0;
  const auto& next = NextOf("banners", turn);
  ShowCard(*left, next.at("left").get<std::string>());
  ShowCard(*right, next.at("right").get<std::string>());
  word->text = next.at("word").get<std::string>();
}
}
