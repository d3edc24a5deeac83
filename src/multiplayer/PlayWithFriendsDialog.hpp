#pragma once
#include "engine/textfield.hpp"
#include "multiplayer/FriendlyGameEntry.hpp"
#include "ui/HowToPlayBase.hpp"

namespace cribbage {
// A room of one's own for a friend, or into a friend's room by its number.
class PlayWithFriendsDialog : public PresentableCanvas, public IPopupDialog {
 public:
  static PlayWithFriendsDialog* Show(std::function<void()> completionHandler);
  static std::optional<std::string> RoomIdFromDeepLink();  // of the invitation that opened the game
  void CloseDialog() override;
  void AnimatorDismiss() override { Dismiss(); }

 private:
  void Created() override;
  void SetButtons(bool interactable);
  void Join();
  Ref<Button> createRoom, joinRoom;
  Ref<Button> close, help;
  Ref<engine::TextField> roomId;
  Ref<Label> priceLabel;
  Ref<Faces> invitation;
  FIELDS(PresentableCanvas, createRoom, joinRoom, close, help, roomId, priceLabel, invitation)
  FriendlyGameEntry entry{[this] { SetButtons(true); }};
};

class PlayWithFriendsHowToPlay : public HowToPlayBase {
 public:
  static void Show(std::function<void()> callback);
};
}
