#pragma once
#include "app/ItemTypes.hpp"
#include "base/archive.hpp"

namespace cribbage {
// A feature that opens with a level.
struct UnlockableItem {
  UnlockType ID{};
  int Level = 0, MinGames = 0;  // games since the last unlock
  std::string Item;
  bool Available() const;
  bool Unlocked() const;
  void Fields(Archive& a);
};
}
