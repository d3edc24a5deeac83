#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// Opens the main store from the lobby.
class StoreButton : public Component {
 public:
  bool isCallWithPopupManager = true;  // in its queue, in place of what is open
  FIELDS(Component, isCallWithPopupManager)

 private:
  void FirstFrame() override;
  void OpenStore();
};

// The platforms that want it show a way to get earlier purchases back.
class RestorePurchaiseButton : public Component {
  void FirstFrame() override;
};
}
