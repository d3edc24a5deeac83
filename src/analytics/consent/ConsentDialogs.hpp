#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// What network and offer wall do with the device's id. It can only be accepted, and nothing but that button closes it.
class ApplovinGDPRDialog : public PresentableCanvas {
 public:
  static void ShowDialog(std::function<void()> accepted);  // one at a time

  Ref<Tap> terms, privacy;
  Ref<Button> accept;
  FIELDS(PresentableCanvas, terms, privacy, accept)

 protected:
  void FirstFrame() override;
  void Gone() override;

 private:
  std::function<void()> accepted;
};

// Says in advance what the phone is about to ask.
class IDFAPreAttDialogControler : public PresentableCanvas {
 public:
  static void ShowPopup(const std::string& dialogID, std::function<void()> callback, bool forceDisplay);

  Ref<Label> titleText, bodyText;
  Ref<Button> close;
  FIELDS(PresentableCanvas, titleText, bodyText, close)

 protected:
  void FirstFrame() override;
  void Gone() override;
};
}
