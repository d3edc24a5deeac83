#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// A card that sells something; offers of the lobby are such cards.
// FIXME: knows its item, and sells nothing until the store is built.
class StoreItemButton : public Component {
 public:
  std::string catalogItem, itemInstance;  // identifiers
  FIELDS(Component, catalogItem, itemInstance)
};
}
