#pragma once
#include "engine/photo.hpp"
#include "ui/AutoDismissDialog.hpp"

namespace cribbage {
// Posts a picture with a word of the player's own. Waits hidden in the scene.
class ShareDialog : public Component {
 public:
  using Handler = std::function<void(bool shared)>;
  static void Show(const engine::Photo& image, const std::string& message, Handler handler);
  void Share();
  void Dismiss();
  void Sample() override;

  Ref<Picture> shareImage;
  Ref<TextField> shareMessage;
  Ref<Button> share;
  Ref<Tap> dismiss;
  FIELDS(Component, shareImage, shareMessage, share, dismiss)

 private:
  void Created() override;
  void Open(const engine::Photo& image, const std::string& message, Handler handler);
  DialogController& Dialog() const { return *Owner().Get<DialogController>(); }
  bool isShown = false, didShare = false, isSending = false;
  engine::Photo shareTexture;
  Handler handler;
  static inline Ref<ShareDialog> sharedNotification;
};

// Thanks, and closes by itself. Waits hidden in the scene.
class FacebookThanksForSharingDialog : public Component {
 public:
  static void Show(std::function<void()> handler);
  void Sample() override;

 private:
  void Created() override;
  AutoDismissDialog& Dialog() const { return *Owner().Get<AutoDismissDialog>(); }
  bool isShown = false;
  std::function<void()> handler;
  static inline Ref<FacebookThanksForSharingDialog> sharedDialog;
};

// The game's own words for friends, over the phone's sheet.
struct SocialSharing {
  static void ShareVuvorovForFriends();
};
}
