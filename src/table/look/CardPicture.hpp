#pragma once
#include "engine/fields.hpp"

namespace cribbage {
ENUMERATION(CardLook, Plain, Dimmed, Scored, Lifted)

// A playing card as it lies on the table: "5H", "m-5H" for the small one. Turned over by its object's `yaw`: 0 shows
// the face, 180 the back.
class CardPicture : public engine::Component {
 public:
  std::string card = "AS", back = "back-red";
  CardLook look = CardLook::Plain;
  bool next = false;  // glows: it is the next to touch
  bool golden = false;
  float glint = 0;  // a light passes over it from 0 to 1
  FIELDS(Component, card, back, look, next, golden, glint)
  bool ShowsBack() const;
  void Draw(engine::Painter& painter, engine::Vec size) override;
  // On a worker, before it is turned over; scale: of the card on the screen.
  static void DrawAhead(const std::string& card, bool golden, float scale);
  static void DrawGlow(engine::Painter& painter, engine::Vec size);
  static void DrawHint(engine::Painter& painter, engine::Vec size, float strength);
};
}
