#pragma once
#include "app/records/PlayerPortrait.hpp"

namespace cribbage {
// Who a player is to others: a name and a face.
class PlayerProfile {
 public:
  PlayerProfile() = default;
  PlayerProfile(std::string name, PlayerPortrait portrait) : _name(std::move(name)), _portrait(portrait) {}
  std::string Name() const { return IsNameDefault() ? "Guest" : _name; }
  bool IsNameDefault() const { return _name.empty(); }
  const PlayerPortrait& Portrait() const { return _portrait; }

 private:
  std::string _name;
  PlayerPortrait _portrait;
};

struct PlayerProgress {
  int Level = 1, XpCurrent = 0, XpMax = 0;  // the points within the level
  static PlayerProgress CurrentPlayerProgress();
};
}
