#include "goals/wheel/WheelSpinningController.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/NetCheckerManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/random.hpp"
#include "cloud/variables/Experiments.hpp"
#include "engine/only_while.hpp"
#include "engine/time.hpp"
#include "engine/tween.hpp"
#include "goals/wheel/DailyWheelAdReward.hpp"
#include "goals/wheel/DailyWheelController.hpp"
#include "goals/wheel/DailyWheelSound.hpp"
#include "goals/wheel/WheelPrize.hpp"
#include "goals/wheel/WheelTurn.hpp"
#include "ui/ErrorCanvas.hpp"

namespace cribbage {
REGISTER(WheelSpinningController)
using engine::OnlyWhile;
using Price = DailyWheelValueHolder;

void WheelSpinningController::SetupWheel(DailyWheelController& controller, std::function<void()> handler) {
  dailyWheelController = controller;
  completionHandler = std::move(handler);
}

void WheelSpinningController::FirstFrame() {
  spinButton->clicked = [this] { SpinButtonPress(); };
  closeButton->clicked = [this] { CloseDailyWheel(); };
  collectButton->clicked = [this] { CloseDailyWheel(); };
  auto& prize = *wheelAnimatorController;
  prize.OnRewardScaleAnimStart = [this] { WhenRewardScaleAnimStart(); };
  prize.OnRewardFlyAnimStart = [this] { WhenRewardFlyAnimStart(); };
  prize.OnRewardFlyAnimReachEndPoint = [this] { SetCollectCountText(); };
  prize.OnRewardFlyAnimFinish = [this] { SetSpinButtonState(); };
  prize.OnRewardTakedAnimationFinish = [this] { Dismiss(); };
  if (dailyWheelController) InitWheel();
}
void WheelSpinningController::InitWheel() {
  const int sectors = dailyWheelController->SectorsCount();
  wheelAngleSector = 360.f / float(sectors);
  wheel->turn = -wheelAngleSector * (float(Rng().Range(0, sectors)) + .5f);
  InitSector();
  SetButtonState();
  wheelAnimatorController->Setup(*wheel, *dailyWheelController, wheelAngleSector,
                                 ABTestSpinWheel::GetDailyWheelRewardScreenState());
  wheelAnimatorController->WheelMoveIn();
}
void WheelSpinningController::InitSector() {
  const auto sectors = dailyWheelController->Sectors();
  for (size_t i = 0; i < sectors.size(); ++i)
    PlayFabManager::GetDefaultCatalogItem(sectors[i].rewardItemId, OnlyWhile(*this, [this, i](const CatalogItem* item) {
                                            if (const auto prize = WheelPrize::Of(item))
                                              SetSectorRewardData(i, prize->amount, prize->sprite);
                                          }));
}
void WheelSpinningController::SetSectorRewardData(size_t index, int amount, const std::string& spriteID) {
  if (index >= spinWheelSectors.size()) return;
  auto& sector = *spinWheelSectors[index];
  sector.SetSprite(WheelPrize::Picture(spriteID, index + 1 == spinWheelSectors.size()));
  sector.SetReward(std::to_string(amount));
  sector.SetRewardTakedState(false);
}

void WheelSpinningController::SetButtonState() {
  SetCollectButtonState();
  SetCollectCountText();
  ShowNextPrice();
  SetSpinButtonState();
}
void WheelSpinningController::SetCollectButtonState() {
  collectButton->Owner().SetActive(dailyWheelController->RewardsCount() > 0);
}
void WheelSpinningController::SetCollectCountText() {
  const int won = dailyWheelController->RewardsCount();
  collectCountText->text = fmt::format("X{}", won);
  collectCount->SetActive(won > 0);
  if (won > 0) DailyWheelSound::PlayCollectSizeIncrementSound();
}
void WheelSpinningController::SetSpinButtonState() {
  SetActiveSpinButton(dailyWheelController->GetSpinPrice() != Price::PRICE_BLOCK);
}
void WheelSpinningController::SetActiveSpinButton(bool active) {
  constexpr double kSeconds = .3;
  auto& button = spinButton->Owner();
  if (active && !button.ActiveSelf()) {
    button.scale = 0;
    engine::Scale(button, 1, kSeconds).Eased(engine::Ease::Back);
  }
  button.SetActive(active);
  active ? wheelAnimatorController->AppearArrow() : wheelAnimatorController->DisappearArrow();
}
void WheelSpinningController::ShowNextPrice() {
  const auto next = dailyWheelController->GetSpinPrice();
  const char* face = next == Price::PRICE_FREE ? "Free" : next == Price::PRICE_RV ? "Video" : "Tomorrow";
  slate->Show(face), price->Show(face);
}

void WheelSpinningController::SpinButtonPress() {
  if (isBusy || isClosing || !dailyWheelController) return;
  isBusy = true;
  NetCheckerManager::CheckNetUpdateWithCallback(OnlyWhile(*this, [this](bool online) {
    if (online) return PayForSpin();
    isBusy = false;
    ErrorCanvas::ShowOfflineConnection("DayllyWheel", "offlines");
  }));
}
void WheelSpinningController::PayForSpin() {
  const auto next = dailyWheelController->GetSpinPrice();
  // A beginner, who has no wheel yet, may have logged in during the video.
  const auto draw = [service = dailyWheelController] {
    if (service->DataAvalible()) service->SectorWinResult();
  };
  if (next == Price::PRICE_FREE) return draw(), Spin();
  if (next == Price::PRICE_RV)
    return DailyWheelAdReward::WatchVideoAd(
        draw, OnlyWhile(*this, [this](bool watched) { watched ? Spin() : void(isBusy = false); }));
  isBusy = false;
}

void WheelSpinningController::Spin() {
  targetSectorWinResult = dailyWheelController->WinSectorsId().back();
  wheelAnimatorController->DisappearArrow();
  StartRoutine(WheelRoutine());
}
engine::Routine WheelSpinningController::WheelRoutine() {
  wheelAnimatorController->StartLightsAnim();
  wheelAnimatorController->MoveOutPanel();
  WheelTurn turn({}, -wheel->turn, wheelAngleSector * float(targetSectorWinResult));
  while (turn.Step(float(engine::TheClock().Delta()))) {
    wheel->turn = -turn.Angle();
    co_await engine::NextFrame();
  }
  wheel->turn = -wheelAngleSector * float(targetSectorWinResult);
  WheelHasStopped();
}
void WheelSpinningController::WheelHasStopped() {
  isBusy = false;
  auto& won = *spinWheelSectors[size_t(targetSectorWinResult)];
  dailyWheelController->ConsumeReward();
  wheelAnimatorController->FlyAnim(won);
  wheelAnimatorController->EndLightsAnim();
  SetActiveSpinButton(false);
  ShowNextPrice();
  SetCollectButtonState();
  wheelAnimatorController->MoveInPanelWithoutTapBtn();
  for (auto& sector : spinWheelSectors)
    if (sector.Get() != &won) sector->SetActiveShadow(true);
}
void WheelSpinningController::WhenRewardScaleAnimStart() {
  dailyWheelController->IsWinSectorJackPot(targetSectorWinResult) ? DailyWheelSound::PlayRewardClearedJackpotSound()
                                                                  : DailyWheelSound::PlayRewardClearedSound();
}
void WheelSpinningController::WhenRewardFlyAnimStart() {
  for (auto& sector : spinWheelSectors) sector->SetActiveShadow(false);
  spinWheelSectors[size_t(targetSectorWinResult)]->SetRewardTakedState(true);
}

void WheelSpinningController::CloseDailyWheel() {
  if (!dailyWheelController) return Dismiss();  // an example
  if (isBusy || std::exchange(isClosing, true)) return;
  const int spins = dailyWheelController->SpinCount();
  if (spins == 0) {
    dailyWheelController->SetCloseSessionTime();
    return wheelAnimatorController->CloseWithOutReward();
  }
  DailyWheelSound::PlayRewardCollectSound(spins);
  AnalyticsManager::LogDailyWheelSpinReward();
  wheelAnimatorController->CloseWithReward();
  wheelAnimatorController->StopFlyCoroutine();
}

void WheelSpinningController::Sample() {
  static constexpr std::pair<const char*, int> kPrizes[] = {
      {"Coin.5", 5},   {"Undo.1", 1},       {"Coin.10", 10}, {"PointDoubler.1", 1},
      {"Coin.20", 20}, {"GoldenHand.1", 1}, {"Coin.50", 50}, {"Coin.250", 250}};
  for (size_t i = 0; i < std::size(kPrizes); ++i) SetSectorRewardData(i, kPrizes[i].second, kPrizes[i].first);
}
}
