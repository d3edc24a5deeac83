#include "engine/drawlist.hpp"
#include "engine/world.hpp"
#include "table/look/CardPicture.hpp"
#include "table/look/Felt.hpp"
#include "table/look/PegTracks.hpp"
#include "tools/bench.hpp"

// What it costs to draw something for the first time: whoever waits for it misses a frame.
namespace tools {
using namespace engine;
using namespace cribbage;

struct Fresh : DrawList {
  Fresh(float scale, const std::string& folder)
      : DrawList([](auto) { return std::make_unique<Texture>(); }), scale(scale), folder(folder) {}
  void Computed(const std::string& key, const std::function<Drawn(float scale)>& draw) override {
    const double took = Median(9, [&] { drawn = draw(scale); });
    Print(fmt::format("{} ({}x{})", key, drawn.bitmap.w, drawn.bitmap.h).c_str(), took);
    if (!folder.empty()) SavePng(drawn.bitmap, fmt::format("{}/{} {}.png", folder, key, scale));
  }
  float scale;
  std::string folder;
  Drawn drawn;
};

void BenchDrawing(const std::string& folder) {
  Object& table = TheWorld().Add("table");
  for (const float scale : {.667f, 1.f}) {
    fmt::print("{} pixels a unit\n", scale);
    Fresh fresh(scale, folder);
    const auto panel = [&](const char* name, Vec size) {
      const Surface& surface = TheTheme().surfaces.at(name);
      fresh.Computed(fmt::format("panel {}", name), [&](float by) { return DrawSurface(surface, size, by); });
    };
    for (const char* name : {"frame", "paper", "plain", "banner", "task", "window", "tasklit", "skunkmine", "turnring"})
      panel(name, {1600, 1000});
    panel("slot", {230, 330});
    panel("primary", {400, 120});
    panel("table", {1920, 1200});
    panel("card", {560, 330});
    table.AddChild("felt").Add<Felt>().Draw(fresh, {scale < 1 ? 1920.f : 2400.f, scale < 1 ? 1200.f : 1080.f});
    PegTracks& tracks = table.AddChild("tracks").Add<PegTracks>();
    tracks.mine = 50, tracks.mineBack = 40;
    tracks.Draw(fresh, {1820, 190});
    tracks.first = 90;
    tracks.Draw(fresh, {1820, 190});
    CardPicture& card = table.AddChild("card").Add<CardPicture>();
    for (const CardLook look : {CardLook::Plain, CardLook::Scored, CardLook::Lifted}) {
      card.look = look, card.next = look == CardLook::Lifted;
      card.Draw(fresh, {236, 330});
    }
    const auto text = [&](const char* line, const char* style, Vec size) {
      const TextStyle& look = TheTheme().texts.at(style);
      const auto draw = [&](float by) { return DrawText(line, look, look.color, Align::Center, size, by); };
      float larger = 0;  // each time a little, so that fonts are opened anew
      const double took = Median(9, [&] { fresh.drawn = draw(scale * (1 + (larger += .04f))); });
      Print(fmt::format("\"{}\"", std::string_view(line).substr(0, 50)).c_str(), took);
    };
    text("It's usually a bad idea to give the dealer a five", "say", {700, 60});
    text("You", "name", {100, 60});
    text("8.67%", "newlevel", {360, 200});
    text("8.67%", "huge", {360, 200});
    text("Play the card <brass>that</> makes fifteen, <small>or</> a pair", "body", {900, 60});
    text("Play the card that makes fifteen, or a pair: it is too long for its box", "strong", {900, 60});
    text("Deal", "button", {300, 90});
  }
}
}
