#pragma once
#include "engine/photo.hpp"
#include "ui/DialogController.hpp"

namespace cribbage {
// A dialog whose button shares a picture of the screen.
class ShareDialogController : public DialogController {
 public:
  virtual std::string ShareMessage() const { return "Cribbage is Awesome!"; }
  void FacebookShare();
  bool didShare = false;

  Ref<Button> share;
  FIELDS(DialogController, Optional(share))

 protected:
  void Created() override;

 private:
  engine::Routine TakePicture();
  engine::Photo screenShotTexture;
};
}
