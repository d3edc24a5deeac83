#pragma once
#include "core/rules/Enums.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Offers a few more uses of a power-up for a video.
class PowerupForRvDialog : public PresentableCanvas, public IPopupDialog {
 public:
  using Handler = std::function<void(bool watched)>;
  static PowerupForRvDialog& Show(Handler onWatchAdsSuccess, int powerUpCount, PowerupType powerupType);
  void WatchAds();
  void CloseDialog() override { AnimatorDismiss(); }
  void AnimatorDismiss() override;

  Ref<Button> watchAdsButton, closeButtons;
  Ref<Label> text, count;
  Ref<engine::Picture> token;
  FIELDS(PresentableCanvas, watchAdsButton, closeButtons, text, count, token)

 protected:
  void FirstFrame() override;

 private:
  static inline Handler _onAdsWatchSuccess;
  static inline int _powerUpCount = 1;
  static inline PowerupType _powerupType = PowerupType::Undo;
};
}
