#pragma once
#include "engine/widgets.hpp"

namespace engine {
// Tabs that switch pages: its child `Tabs` holds toggles, its child `Pages` an object for each, in the same order.
class Pages : public Component {
 public:
  std::vector<Ref<Toggle>> tabs;
  std::vector<Ref<Object>> pages;
  FIELDS(Component, tabs, pages)
  Signal<int> turned;  // when it is seen for the first time is the time to fill it

  int Open() const { return open; }
  void Turn(int page);

 protected:
  void Created() override;

 private:
  void Show(int page);
  int open = 0;
};
}
