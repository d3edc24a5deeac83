#pragma once
#include "engine/fields.hpp"

namespace cribbage {
ENUMERATION(CardLook, Plain, Dimmed, Scored, Lifted, Golden)

// A playing card as it lies on the table: "5H", "m-5H" for the small one. Turned over by its object's `yaw`: 0 shows
// the face, 180 the back.
class CardPicture : public engine::Component {
 public:
  std::string card = "AS", back = "back-red";
  CardLook look = CardLook::Plain;
  bool next = false;  // glows: it is the next to touch
  float hint = 0;     // how brightly a hint shines around it
  float glint = 0;    // a light passes over it from 0 to 1
  FIELDS(Component, card, back, look, next, hint, glint)
  bool ShowsBack() const;
  void Draw(engine::Painter& painter, engine::Vec size) override;
  static void DrawGlow(engine::Painter& painter, engine::Vec size);
};
}
