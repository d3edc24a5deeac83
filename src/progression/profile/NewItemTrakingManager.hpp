#pragma once
#include <string>
#include <vector>

#include "base/event.hpp"
#include "engine/living.hpp"

namespace cribbage {
// Avatars and frames that the player was given and has not seen yet, by the names of their members.
class NewItemTrakingManager : public engine::Living {
 public:
  using Names = std::vector<std::string>;
  static constexpr auto NEW_ITEM_TRAKING_CATALOG = "ProfileNewItems";
  NewItemTrakingManager();
  static const Names& NewPrifileItemList();
};
}
