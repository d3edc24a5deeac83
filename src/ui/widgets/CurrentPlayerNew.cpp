#include "ui/widgets/CurrentPlayerNew.hpp"

namespace cribbage {
REGISTER(CurrentPlayerNew)

void CurrentPlayerNew::SetIsCurrentPlayer(bool value) {
  if (std::exchange(isCurrentPlayer, value) != value) Redraw();
}
void CurrentPlayerNew::Redraw() {
  auto* image = Owner().Get<GradientPicture>();
  if (!image) return;
  image->art = isCurrentPlayer ? activeImage : inactiveImage;
  image->startColor = isCurrentPlayer ? activeStartColor : inactiveStartColor;
  image->endColor = isCurrentPlayer ? activeEndColor : inactiveEndColor;
}
}
