#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// On a `Moment`: its button leads on, and so does a tap anywhere once the moment has been seen.
class MomentDialog : public PresentableCanvas {
 public:
  Ref<Button> done;
  FIELDS(PresentableCanvas, Optional(done))

 protected:
  void FirstFrame() override;
};
}
