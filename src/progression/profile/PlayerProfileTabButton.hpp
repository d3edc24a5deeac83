#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// Beside the Toggle of a tab: shows a page with it. `mainTab` names the page; a tab may also have none.
class PlayerProfileTabButton : public Component {
 public:
  void InitializeButton(std::function<void()> action);  // run whenever the tab is chosen
  void SetButtonActive(bool state);                     // lights the tab and shows its page, or neither
  void SetState(bool state);                            // whether there is such a tab at all

  Ref<Toggle> tabButton;  // else the one beside it
  Ref<Object> mainTab;
  FIELDS(Component, Optional(tabButton), Optional(mainTab))

 protected:
  void Created() override;
};
}
