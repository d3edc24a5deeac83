#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Offers a guest a login after a game; not too often.
class FacebookLoginPrompt : public PresentableCanvas {
 public:
  using Handler = std::function<void(bool loggedIn)>;
  static void Show(Handler handler, bool force);
  static bool HasBeenDisplayed();
  static void SetLastDisplayDate();
  static bool SkipDisplayPromptDialog();  // it would be too soon after the last time
  static void Reset();

  void LoginFb();
  void LoginSiwa();
  void SkipLogin();
  void Dismiss() override;

 private:
  void Created() override;
  void Gone() override;
  void Close(bool loggedIn);
  Handler _completionHandler;
  bool _loggedInSuccessfully = false;
  Ref<Button> loginFb, loginSiwa;
  Ref<Tap> skipLogin;
  Ref<Object> gift;
  FIELDS(PresentableCanvas, loginFb, loginSiwa, skipLogin, gift)
};
}
