#include "progression/ui/LevelUpDialog.hpp"

#include "ads/WatchVideo.hpp"
#include "analytics/AnalyticsManager.hpp"
#include "app/SoundManager.hpp"
#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "backend/PlayFabManager.hpp"
#include "goals/rewards/Reward.hpp"
#include "offers/SinglePlayerEventsManager.hpp"
#include "progression/LevelManager.hpp"
#include "progression/PayoutManager.hpp"
#include "store/CurrencyButton.hpp"
#include "ui/Unasked.hpp"

namespace cribbage {
REGISTER(LevelUpDialog)
SCREEN(levelup, "a new level") { LevelUpDialog::Show(LevelManager::level(), nullptr, {}); }

static constexpr auto kLevelVideo = RewardedAdLocation::OFFER_LEVELUP_COINS;
static constexpr int kVideoCoins = 10, kFirstLevelWithVideo = 3;

LevelUpDialog& LevelUpDialog::Show(int64_t level, const GameBoard* gameBoard, std::function<void()> completionHandler) {
  auto& dialog = *LoadView<LevelUpDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::LevelUpDialog);
  dialog.level = level;
  dialog.forGame = gameBoard;
  dialog.completionHandler = std::move(completionHandler);
  LevelUpDialogActive = true;
  return dialog;
}

void LevelUpDialog::FirstFrame() {
  Unasked::HasOpened(Purpose::News);
  MomentDialog::FirstFrame();
  levelLabel->text = std::to_string(level);
  coinReward->text = fmt::format(
      "<coin> {}", PayoutManager::LevelPayout(int(level)).currency * SinglePlayerEventsManager::CoinMultiplier());
  watchVideoButton->clicked = [this] { WatchAd(); };
  const bool offersVideo = level >= kFirstLevelWithVideo && AdManager::HasIncentivizedAd(kLevelVideo);
  watchVideoButton->Owner().SetActive(offersVideo);
  if (offersVideo) videoAdResult = VideoAdResult::Rejected;
}

void LevelUpDialog::WatchAd() {
  watchVideoButton->interactable = false;
  const auto earned = [] { FlyComingCoins(kVideoCoins), PlayFabManager::CollectCoinReward(kVideoCoins); };
  const auto shown = [self = Ref(*this)](bool watched) {
    AnalyticsManager::Log_VideoWatched(LevelUpCoinReward(kVideoCoins), watched);
    if (self) self->videoAdResult = watched ? VideoAdResult::Accepted : VideoAdResult::Failed;
  };
  WatchVideo(kLevelVideo, {.earned = earned, .shown = shown});
}

void LevelUpDialog::Gone() {
  LevelUpDialogActive = false;
  if (forGame && videoAdResult != VideoAdResult::NotOffered) AnalyticsManager::CVA_LevelUp_Offered(Name(videoAdResult));
}

bool LevelUpPopup::IsDue() { return LevelManager::CheckXPAndLevelUp(); }
PresentableCanvas* LevelUpPopup::Open() { return &LevelUpDialog::Show(LevelManager::level(), nullptr, {}); }
}
