#include <gtest/gtest.h>

#include "core/rules/GameConfiguration.hpp"
#include "core/rules/GameServices.hpp"

namespace cribbage {
struct LocalValues : GameServices {
  LocalValues() { SetServices(this); }
  ~LocalValues() override { SetServices(nullptr); }
  Json LocalValue(std::string_view key) override { return values.value(key, Json()); }
  void SetLocalValue(std::string_view key, Json value) override { values[std::string(key)] = std::move(value); }
  Json values = Json::object();
};

TEST(Configuration, RemembersWhatThePlayerChoseForEachMode) {
  LocalValues local;
  auto muggins = GameConfiguration::DefaultForGameType(GameMode::Muggins);
  EXPECT_EQ(muggins.difficulty, 1);
  EXPECT_TRUE(muggins.countCards && muggins.muggins);
  muggins.difficulty = 5, muggins.countCards = false;
  muggins.SaveDefaults();
  EXPECT_EQ(local.values.dump(), R"({"StoredConfigDefaults":{"Muggins":{"difficulty":5,"countCards":false}}})");
  muggins = GameConfiguration::DefaultForGameType(GameMode::Muggins);
  EXPECT_EQ(muggins.difficulty, 5);
  EXPECT_TRUE(!muggins.countCards && muggins.muggins);
  EXPECT_EQ(GameConfiguration::DefaultForGameType(GameMode::Classic).difficulty, 0);
  GameConfiguration(GameMode::Classic).SaveDefaults();
  EXPECT_EQ(GameConfiguration::DefaultForGameType(GameMode::Muggins).difficulty, 5);
}

TEST(Configuration, IgnoresDefaultsThatAreNone) {
  LocalValues local;
  for (auto* damaged : {"7", "[]", R"({"Shotgun":3})", R"({"Shotgun":{"difficulty":"hard","countCards":null}})"}) {
    local.values["StoredConfigDefaults"] = Json::parse(damaged);
    const auto shotgun = GameConfiguration::DefaultForGameType(GameMode::Shotgun);
    EXPECT_EQ(shotgun.difficulty, 1) << damaged;
    EXPECT_FALSE(shotgun.countCards) << damaged;
    shotgun.SaveDefaults();
    EXPECT_EQ(local.values["StoredConfigDefaults"]["Shotgun"]["difficulty"], 1) << damaged;
  }
}

TEST(Configuration, SeatsOfAnOnlineGame) {
  const auto guest = GameConfiguration::DefaultForMultiplayer(GameMode::Multiplayer, false);
  EXPECT_EQ(guest.playerToken, 1);
  EXPECT_EQ(ToText(guest.players),
            R"([{"playerId":0,"type":2,"name":"Opponent"},{"playerId":1,"type":0,"name":"Me"}])");
  EXPECT_EQ(GameConfiguration::DefaultForMultiplayer(GameMode::Multiplayer, true).players[1].type, PlayerType::Remote);
}

TEST(Configuration, CardsForEachSeat) {
  const auto cards = [](GameMode mode, size_t seats) {
    return GameConfiguration(mode, std::vector<Player>(seats)).DealCount();
  };
  EXPECT_EQ(cards(GameMode::Classic, 2), 6);
  EXPECT_EQ(cards(GameMode::Classic, 3), 5);
  EXPECT_EQ(cards(GameMode::Shotgun, 2), 4);
  std::string heard;
  Log::SetListener([&](LogKind, const std::string& line) { heard = line; });
  EXPECT_EQ(cards(GameMode::BlackHole, 2), 6);
  EXPECT_EQ(heard, "Unsupported game mode: BlackHole");
  Log::SetListener(nullptr);
}

TEST(Configuration, LeaguesOfDifficulties) {
  const std::pair<int, const char*> cases[] = {{-1, "Beats me!"},  {0, "Coal"},        {1, "Coal"},
                                               {8, "PlutoniumII"}, {18, "UraniumIII"}, {19, "Beats me!"}};
  for (auto& [difficulty, league] : cases) EXPECT_EQ(GameConfiguration::DifficultyToString(difficulty), league);
}
}
