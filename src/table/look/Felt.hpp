#pragma once
#include "engine/fields.hpp"

namespace cribbage {
// The table itself: green felt between two walnut rails, lit from above.
class Felt : public engine::Component {
 public:
  float rail = 58;
  FIELDS(Component, rail)
  void Draw(engine::Painter& painter, engine::Vec size) override;
};
}
