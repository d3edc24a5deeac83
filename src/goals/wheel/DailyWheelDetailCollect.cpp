#include "goals/wheel/DailyWheelDetailCollect.hpp"

#include "backend/PlayFabManager.hpp"
#include "base/random.hpp"
#include "engine/only_while.hpp"
#include "engine/time.hpp"
#include "goals/wheel/DailyWheelController.hpp"
#include "goals/wheel/DailyWheelSound.hpp"
#include "goals/wheel/SpinWheelAnimationController.hpp"
#include "goals/wheel/WheelPrize.hpp"

namespace cribbage {
REGISTER(CollectRewardItem)
REGISTER(DailyWheelDetailCollect)

void CollectRewardItem::FirstFrame() {
  constexpr float kVary = 5;
  speedRottaton += Rng().Range(-kVary, kVary);
}
void CollectRewardItem::Frame() { rayTransform->turn += speedRottaton * float(engine::TheClock().Delta()); }
void CollectRewardItem::SetRewardImage(const std::string& sprite, bool isJackpot) {
  constexpr float kLarger = 1.2f;
  rewardImage->art.name = sprite;
  if (!isJackpot) rewardImage->Owner().scale *= kLarger;
}
void CollectRewardItem::SetReward(int amount) { rewardText->text = std::to_string(amount); }

void DailyWheelDetailCollect::FirstFrame() {
  tapToDissmis->clicked = [this] { CloseRewardDialog(); };
}
void DailyWheelDetailCollect::SetupRewardItem(const DailyWheelController& controller) {
  const auto sectors = controller.Sectors();
  size_t position = 0;
  for (int won : controller.WinSectorsId())
    PlayFabManager::GetDefaultCatalogItem(
        sectors[size_t(won)].rewardItemId,
        engine::OnlyWhile(*this, [this, at = position++, jackpot = controller.IsWinSectorJackPot(won)](auto* item) {
          if (const auto prize = WheelPrize::Of(item))
            CreateRewardCollectItem(prize->sprite, prize->amount, jackpot, at);
        }));
}
void DailyWheelDetailCollect::CreateRewardCollectItem(const std::string& spriteID, int amount, bool isJackpot,
                                                      size_t index) {
  auto& item = engine::Make<CollectRewardItem>(collectRewardItemTemplate.name, *rewardParent);
  item.SetRewardImage(WheelPrize::Picture(spriteID, isJackpot), isJackpot);
  item.SetReward(amount);
  const size_t panel = index < backPanelSprites.size() ? index : size_t(Rng().Range(0, int(backPanelSprites.size())));
  item.SetPanelRewardImage(backPanelSprites[panel]);
}
void DailyWheelDetailCollect::CloseRewardDialog() {
  DailyWheelSound::PlaySound("clickButton");
  if (auto* animations = Owner().GetInParents<SpinWheelAnimationController>())
    animations->ExecuteRewardTakedAnimationEvent();
}
void DailyWheelDetailCollect::Sample() {
  CreateRewardCollectItem("Coin.25", 25, false, 0);
  CreateRewardCollectItem("Coin.250", 250, true, 1);
}
}
