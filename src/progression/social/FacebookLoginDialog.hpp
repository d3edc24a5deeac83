#pragma once
#include "ui/DialogController.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Greets the player by name.
class FacebookLoginSuccessDialog : public DialogController {
 public:
  Ref<Picture> profilePicture;
  Ref<Label> welcomeText;
  Ref<Button> done;
  FIELDS(DialogController, profilePicture, welcomeText, done)

 private:
  void FirstFrame() override;
};

// Logs in with the social network and closes itself, whatever has come of it.
class FacebookLoginDialog : public PresentableCanvas {
 public:
  static void Show(std::function<void()> handler);

 private:
  void Created() override;
  void FirstFrame() override;
  Ref<FacebookLoginSuccessDialog> welcomeDialog;
  FIELDS(PresentableCanvas, welcomeDialog)
};
}
