#include "core/rules/GameConfiguration.hpp"

#include "base/log.hpp"
#include "core/rules/GameServices.hpp"

namespace cribbage {
GameConfiguration::GameConfiguration(GameMode gameMode, std::vector<Player> presetPlayers)
    : type(GameType::Single),
      difficulty(gameMode == GameMode::Shotgun || gameMode == GameMode::Muggins),
      version(3),
      countCards(gameMode == GameMode::Muggins),
      muggins(gameMode == GameMode::Muggins),
      players(std::move(presetPlayers)),
      gameMode(gameMode) {
  if (players.empty()) players = {{0, PlayerType::User, "Me"}, {1, PlayerType::AI, "Opponent"}};
  playerCount = static_cast<int>(players.size());
}

void GameConfiguration::Fields(Archive& a) {
  a("type", type), a("difficulty", difficulty), a("version", version);
  a("playerToken", playerToken), a("playerCount", playerCount);
  a("countCards", countCards), a("muggins", muggins);
  a("players", players), a("gameMode", gameMode), a("freeplayId", freeplayId);
}

static constexpr std::string_view storedDefaults = "StoredConfigDefaults";

GameConfiguration GameConfiguration::DefaultForGameType(GameMode gameMode) {
  GameConfiguration configuration(gameMode);
  const Json stored = Services().LocalValue(storedDefaults);
  if (const auto entry = stored.find(Name(gameMode)); entry != stored.end()) {
    GameDefaults defaults;
    FromJson(*entry, defaults);
    configuration.InitWitDefaults(defaults);
  }
  return configuration;
}
GameConfiguration GameConfiguration::DefaultForMultiplayer(GameMode gameMode, bool isMasterClient) {
  GameConfiguration configuration = DefaultForGameType(gameMode);
  configuration.players = PreparePlayersForMultiplayer(isMasterClient, configuration.playerCount);
  configuration.playerToken = isMasterClient ? 0 : 1;
  return configuration;
}
void GameConfiguration::SaveDefaults() const {
  Json stored = Services().LocalValue(storedDefaults);
  if (!stored.is_object()) stored = Json::object();
  stored[std::string(Name(gameMode))] = ToJson(DefaultsForSave());
  Services().SetLocalValue(storedDefaults, std::move(stored));
}
void GameConfiguration::InitWitDefaults(const GameDefaults& defaults) {
  countCards = defaults.countCards.value_or(countCards);
  difficulty = defaults.difficulty.value_or(difficulty);
}

std::vector<Player> GameConfiguration::PreparePlayersForMultiplayer(bool isMasterClient, int playersCount) {
  std::vector<Player> seats;
  for (int seat = 0; seat < playersCount; ++seat) {
    const bool isMe = seat == (isMasterClient ? 0 : 1);
    seats.push_back({seat, isMe ? PlayerType::User : PlayerType::Remote, isMe ? "Me" : "Opponent"});
    LogInfo("PreparePlayersForMultiplayer: isMasterClient: {}, id: {}, name: {}", isMasterClient, seat,
            seats.back().name);
  }
  return seats;
}

int GameConfiguration::DealCount() const {
  switch (gameMode) {
    case GameMode::Classic:
    case GameMode::Muggins:
    case GameMode::ThreePlayer:
    case GameMode::Multiplayer: return playerCount == 3 || playerCount == 4 ? 5 : 6;
    case GameMode::Shotgun: return 4;
    default: LogError("Unsupported game mode: {}", Name(gameMode)); return 6;
  }
}

std::string GameConfiguration::DifficultyToString(int difficulty) {
  static constexpr const char* leagues[] = {
      "Coal",       "Coal",        "Bronze",       "Silver",     "Gold",         "Platinum",      "Diamond",
      "Plutonium",  "PlutoniumII", "PlutoniumIII", "Adamantine", "AdamantineII", "AdamantineIII", "Obsidian",
      "ObsidianII", "ObsidianIII", "Uranium",      "UraniumII",  "UraniumIII"};
  const auto at = static_cast<size_t>(difficulty);
  return at < std::size(leagues) ? leagues[at] : "Beats me!";
}
}
