#include "progression/ui/PowerupForRvDialog.hpp"

#include "ads/WatchVideo.hpp"
#include "app/NetCheckerManager.hpp"
#include "app/StartArguments.hpp"
#include "app/utils/TextFormat.hpp"
#include "ui/ErrorCanvas.hpp"

namespace cribbage {
REGISTER(PowerupForRvDialog)
SCREEN(undovideo, "undos for a video") { PowerupForRvDialog::Show({}, 1, PowerupType::Undo); }

PowerupForRvDialog& PowerupForRvDialog::Show(Handler onWatchAdsSuccess, int powerUpCount, PowerupType powerupType) {
  _onAdsWatchSuccess = std::move(onWatchAdsSuccess);
  _powerUpCount = powerUpCount;
  _powerupType = powerupType;
  return *LoadView<PowerupForRvDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::PowerupForRvDialog);
}

struct Offered {
  const char *name, *art;
};
static Offered OfferedOf(PowerupType type) {
  switch (type) {
    case PowerupType::GoldenHand: return {"Golden Hand", "GolderHandCenteredIcon"};
    case PowerupType::Undo: return {"Undo", "UndoIconCentered"};
    case PowerupType::MoveHint: return {"Move Hint", "token-hint"};
    default: return {"", ""};
  }
}
void PowerupForRvDialog::FirstFrame() {
  const auto [name, art] = OfferedOf(_powerupType);
  text->text = FormatText("Watch a video to get\n{0} Extra {1}", {_powerUpCount, name});
  count->text = fmt::format("+{}", _powerUpCount);
  token->art.name = art;
  watchAdsButton->clicked = [this] { WatchAds(); };
  closeButtons->clicked = [this] { CloseDialog(); };
}

void PowerupForRvDialog::WatchAds() {
  if (!NetCheckerManager::InternetConnectonIsAvalible()) {
    Dismiss();
    ErrorCanvas::ShowOfflineConnection("Powerup for Rv", "NotLoggedIn");
    return;
  }
  canvasGroup->interactable = false;  // one video for one tap, however fast the finger
  const auto answered = [self = Ref(*this), handler = std::exchange(_onAdsWatchSuccess, {})](bool watched) {
    if (handler) Guarded("video", [&] { handler(watched); });
    if (self) self->CloseDialog();
  };
  WatchVideo(RewardedAdLocation::OFFER_RECHARGE, {.shown = answered});
}
void PowerupForRvDialog::AnimatorDismiss() { Dismiss(); }
}
