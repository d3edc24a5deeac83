#include "engine/awaited.hpp"

#include "engine/template.hpp"
#include "engine/widgets.hpp"

namespace engine {
REGISTER(Awaited)

void Awaited::FirstFrame() {
  const bool isScreen = Owner().Get<Canvas>();  // else it is a part of one
  for (auto* tap : Owner().GetAllInChildren<Tap>(true)) {
    if (tap->clicked || dynamic_cast<Toggle*>(tap)) continue;
    tap->clicked.Add(*this, [this, isScreen] {
      if (isScreen) Owner().Destroy();
    });
  }
}
}
