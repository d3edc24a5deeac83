#pragma once
#include "ui/PresentableCanvas.hpp"

// What is said at the end of a login, and before doing without one.
namespace cribbage {
class FBLoginCompletionDialog : public PresentableCanvas {
 public:
  // Claims the reward first. The handler hears of the login's success when the player closes the dialog.
  static void Show(std::function<void(std::string error)> handler);
  void Sample() override { ShowState(false); }

 private:
  void Created() override;
  void ShowState(bool alreadyClaimed);
  Ref<Object> withReward, withoutReward, rewardClaimed, rewardNotClaimed;
  Ref<Label> coinCountLabel;
  Ref<Button> done;
  FIELDS(PresentableCanvas, withReward, withoutReward, rewardClaimed, rewardNotClaimed, coinCountLabel, done)
};

class FBLoginErrorDialog : public PresentableCanvas {
 public:
  static void Show(bool isFBError, std::function<void()> handler = {});

 private:
  void Created() override;
  Ref<Object> facebookError, appleError;
  Ref<Button> done;
  FIELDS(PresentableCanvas, facebookError, appleError, done)
};

// Asks a new player who wants to play as a guest whether he really does, where that is switched on.
class GuestLoginConfirmationDialog : public PresentableCanvas {
 public:
  using Handler = std::function<void()>;
  static void Show(const std::string& source, Handler guestHandler, Handler fbHandler);
  void Dismiss() override;

 private:
  void Created() override;
  Ref<Object> coinContent;
  Ref<Label> rewardLabel;
  Ref<Button> skipButton, loginButton;
  FIELDS(PresentableCanvas, coinContent, rewardLabel, skipButton, loginButton)
  bool isGuestLoginChoisen = true;
  Handler completionHandlerGuest, completionHandlerFB;
};
}
