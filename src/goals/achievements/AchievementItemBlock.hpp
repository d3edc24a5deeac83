#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// FIXME: the achievement of a row, without the row.
class AchievementItemBlock : public Component {
 public:
  std::string achieveID;
  FIELDS(Component, achieveID)
};
}
