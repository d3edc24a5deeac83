#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// FIXME: the avatar or frame of an item, without the item.
class PlayerPortraitItem : public Component {
 public:
  std::string ItemId;
  FIELDS(Component, ItemId)
};
}
