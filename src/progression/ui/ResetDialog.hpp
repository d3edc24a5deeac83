#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// The kept login with the social network holds no longer: log in again, or begin anew.
class ResetDialog : public PresentableCanvas {
 public:
  using Handler = std::function<void(bool reset)>;  // false after a new login
  static ResetDialog* Show(Handler handler);
  void Reset();
  void TryAgain();
  using PresentableCanvas::Dismiss;
  void Dismiss(bool success);

 private:
  void Created() override;
  Handler completionHandler;
  Ref<Button> reset, tryAgain;
  FIELDS(PresentableCanvas, reset, tryAgain)
};
}
