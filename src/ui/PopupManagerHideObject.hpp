#pragma once
#include "engine/fields.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
// Hides some objects while popups are shown, such as the lobby's play button.
class PopupManagerHideObject : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Object>> hideObjects;
  FIELDS(Component, hideObjects)

 private:
  void Enabled() override {
    subscription = PopupManager::OnPopupActive().Subscribe([this](bool showing) {
      for (auto& object : hideObjects)
        if (object) object->SetActive(!showing);
    });
  }
  void Disabled() override { subscription.Drop(); }
  Subscription subscription;
};
}
