#pragma once
#include "engine/component.hpp"

namespace engine {
// Takes the place of a class that isn't written yet: `view PopupFrame ShareDialog?`. Whatever is tapped closes the
// view.
class Awaited : public Component {
 protected:
  void FirstFrame() override;
};
}
