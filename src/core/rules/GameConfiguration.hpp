#pragma once
#include <optional>

#include "core/rules/Player.hpp"

namespace cribbage {
// What a player chose last time for a mode.
struct GameDefaults {
  std::optional<int> difficulty;
  std::optional<bool> countCards;
  void Fields(Archive& a) { a("difficulty", difficulty), a("countCards", countCards); }
};

// The settings of one game.
struct GameConfiguration {
  GameConfiguration() = default;
  explicit GameConfiguration(GameMode gameMode, std::vector<Player> presetPlayers = {});
  void Fields(Archive& a);

  // With what the player chose last time for the mode.
  static GameConfiguration DefaultForGameType(GameMode gameMode);
  static GameConfiguration DefaultForMultiplayer(GameMode gameMode, bool isMasterClient);
  void SaveDefaults() const;
  void InitWitDefaults(const GameDefaults& defaults);
  GameDefaults DefaultsForSave() const { return {difficulty, countCards}; }
  static std::vector<Player> PreparePlayersForMultiplayer(bool isMasterClient, int playersCount);

  const std::string& NameForPlayer(int playerId) const { return players.at(static_cast<size_t>(playerId)).name; }
  int DealCount() const;  // cards for each seat
  std::string DifficultyString() const { return DifficultyToString(difficulty); }
  static std::string DifficultyToString(int difficulty);  // the league that stands for it

  GameType type = GameType::None;
  int difficulty = 0;
  double version = 0;
  int playerToken = 0;  // the seat of the local player
  int playerCount = 0;
  bool countCards = false;  // the player counts its own hands
  bool muggins = false;
  std::vector<Player> players;
  GameMode gameMode = GameMode::Classic;
  std::optional<std::string> freeplayId;
};
}
