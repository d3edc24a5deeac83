#include "progression/profile/NewItemTrakingManager.hpp"

namespace cribbage {
// FIXME: follows nothing yet.
NewItemTrakingManager::NewItemTrakingManager() = default;
const NewItemTrakingManager::Names& NewItemTrakingManager::NewPrifileItemList() {
  static const Names none;
  return none;
}
}
