#include "progression/ui/PowerupForRvDialog.hpp"

#include "ads/WatchVideo.hpp"
#include "app/NetCheckerManager.hpp"
#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/records/Goods.hpp"
#include "app/utils/TextFormat.hpp"
#include "progression/PowerupManager.hpp"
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

void PowerupForRvDialog::FirstFrame() {
  const auto goods = GoodsOf(PowerupManager::ItemId(_powerupType), 1);
  text->text = FormatText("Watch a video to get\n{0} Extra {1}", {_powerUpCount, goods.name});
  count->text = fmt::format("+{}", _powerUpCount);
  token->art.name = goods.art;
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
