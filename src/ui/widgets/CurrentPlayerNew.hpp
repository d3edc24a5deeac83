#pragma once
#include "ui/graphics/Shapes.hpp"

namespace cribbage {
// Marks whose turn it is, with another picture and another gradient.
class CurrentPlayerNew : public Component {
 public:
  engine::Art inactiveImage, activeImage;
  engine::Color inactiveStartColor = engine::kWhite, inactiveEndColor = engine::kWhite,
                activeStartColor = engine::kWhite, activeEndColor = engine::kWhite;
  FIELDS(Component, inactiveImage, activeImage, inactiveStartColor, inactiveEndColor, activeStartColor, activeEndColor)
  bool IsCurrentPlayer() const { return isCurrentPlayer; }
  void SetIsCurrentPlayer(bool value);

 private:
  void FirstFrame() override { Redraw(); }
  void Redraw();
  bool isCurrentPlayer = false;
};
}
