#pragma once
#include "engine/fields.hpp"
#include "engine/input.hpp"

namespace trial {
using namespace engine;

// One card to drag, and to turn over with a tap.
class LooseCard : public Component {
 public:
  bool Solid() const override { return true; }
  bool Pointer(const PointerEvent& event) override;
};

// Deals a whole deck from one corner: four fans of thirteen. Ten cards may go on turning.
class SampleDeck : public Component {
 public:
  bool turning = false;
  FIELDS(Component, turning)
  void Deal();

 protected:
  void Created() override { Deal(); }
};
}
