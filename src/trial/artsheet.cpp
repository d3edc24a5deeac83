#include "engine/painter.hpp"
#include "engine/template.hpp"

namespace trial {
using namespace engine;

// Every picture there is, with its name; the playing cards have their own sheet.
class ArtSheet : public Component {
 public:
  bool cards = false;
  float cell = 118;
  const TextStyle* caption = nullptr;
  FIELDS(Component, cards, cell, caption)
  void Draw(Painter& painter, Vec size) override {
    Vec at;
    for (const auto& name : ArtNames()) {
      if (cards != (ArtFile(name).find("/cards") != std::string::npos) || name.ends_with("_Shadow")) continue;
      const float high = cards ? cell * 1.4f : cell;
      painter.Picture({at.x + 12, at.y + 4, cell - 24, high - 24}, name);
      if (caption) painter.Text({at.x, at.y + high - 20, cell, 18}, name, *caption, caption->color, Align::Center);
      at = at.x + 2 * cell > size.x ? Vec{0, at.y + high} : Vec{at.x + cell, at.y};
    }
  }
};
REGISTER(ArtSheet)
}
