#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// The kept login with the social network holds no longer: log in again, or begin anew. The back key leaves it at that.
class ResetDialog : public PresentableCanvas {
 public:
  using Handler = std::function<void(bool reset)>;  // false after a new login; not called when it is left at that
  static ResetDialog* Show(Handler handler);
  static void ShowInLobby(Handler handler);  // as soon as there is one, after what comes up before it
  void Reset();
  void TryAgain();
  using PresentableCanvas::Dismiss;
  void Dismiss(bool success);
  void Back() override { Dismiss(); }

 private:
  void Created() override;
  Handler chosen;
  Ref<Button> reset, tryAgain;
  FIELDS(PresentableCanvas, reset, tryAgain)
};
}
