/*
 * Holds one player's identity, kind and name, and names these fields for the archive.
 */
#pragma once
#include <string>

#include "base/archive.hpp"
#include "core/rules/Enums.hpp"

namespace cribbage {
// Who sits in a seat.
struct Player {
  int playerId = 0;
  PlayerType type = PlayerType::User;
  std::string name = "Player";
  void Fields(Archive& a) { a("playerId", playerId), a("type", type), a("name", name); }
};
}
