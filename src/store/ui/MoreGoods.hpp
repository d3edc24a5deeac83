#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// A sign that hangs over a shelf as long as there is more on its right; a tap brings it.
class MoreGoods : public Component {
 public:
  Ref<Scroll> shelf;
  Ref<Tap> moreSign;
  FIELDS(Component, shelf, moreSign)

 private:
  void FirstFrame() override;
  void Frame() override;
  void Bring();
};
}
