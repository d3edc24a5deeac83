#pragma once
#include <string>
#include <vector>

#include "app/NotificationName.hpp"
#include "engine/living.hpp"

namespace cribbage {
// Avatars and frames that the player was given and has not seen yet, by the names of their members.
class NewItemTrakingManager : public engine::Living {
 public:
  using Names = std::vector<std::string>;
  static constexpr NotificationName NewItemWasAddedFromPrizeBox{"NewItemWasAddedFromPrizeBox"};  // data: the item's id
  static constexpr auto NEW_ITEM_TRAKING_CATALOG = "ProfileNewItems";
  NewItemTrakingManager();
  static const Names& NewPrifileItemList();
  static void Load();  // what the account says, at each login
};
}
