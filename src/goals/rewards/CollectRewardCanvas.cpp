#include "goals/rewards/CollectRewardCanvas.hpp"

#include "app/StartArguments.hpp"
#include "app/localization/LocalizationManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "store/CurrencyButton.hpp"

namespace cribbage {
REGISTER(XPRewardControl)
REGISTER(CollectRewardCanvas)
REGISTER(CollectDailyGoalRewardDialog)
REGISTER(DailyGoalRewardItem)

static Ptr<Reward> Example(const std::string& word) {
  if (word == "xp") return New<XPBonusReward>(2);
  if (word == "goldenhand") return New<GoldenHandReward>(1);
  return New<CoinReward>(50);
}
SCREEN(reward, "coins to collect; reward:xp hours of double experience") {
  CollectRewardCanvas::Show(Example(word), {});
}
SCREEN(gift, "the gift of a goal") { CollectDailyGoalRewardDialog::Show({New<UndoPowerupReward>(3)}, {}); }

void XPRewardControl::SetReward(const Reward& bonus) { _rewardLabel->text = FormatText("{0} HRS", {bonus.amount()}); }

void CollectRewardCanvas::CollectLeft() {
  if (const auto left = std::exchange(reward, {})) Guarded("reward", [&] { left->Collect(); });
}

CollectRewardCanvas& CollectRewardCanvas::Show(Ptr<Reward> reward, std::function<void()> handler) {
  auto& canvas = *LoadView<CollectRewardCanvas>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::CollectRewardPopup);
  canvas.reward = std::move(reward);
  canvas.completionHandler = std::move(handler);
  return canvas;
}
void CollectRewardCanvas::FirstFrame() {
  collect->clicked = [this] { Collect(); };
  coinReward->SetActive(reward->type == RewardType::Coins);
  xpReward->Owner().SetActive(reward->type == RewardType::XPBonus);
  goldenHandReward->SetActive(reward->type == RewardType::GoldenHand);
  if (reward->type == RewardType::Coins) coinRewardLabel->SetAmount(reward->amount());
  if (reward->type == RewardType::XPBonus) xpReward->SetReward(*reward);
}
void CollectRewardCanvas::Collect() {
  if (!reward) return;  // a second finger
  if (reward->type == RewardType::Coins) FlyComingCoins(reward->amount());
  CollectLeft();
  Dismiss();
}

PresentableCanvas* CollectRewardController::Open() {
  return _reward ? &CollectRewardCanvas::Show(std::exchange(_reward, {}), std::exchange(_handler, {})) : nullptr;
}

CollectDailyGoalRewardDialog& CollectDailyGoalRewardDialog::Show(Rewards rewards, std::function<void()> handler) {
  auto& dialog = *LoadView<CollectDailyGoalRewardDialog>(AssetTypeConfig::GeneralUIView,
                                                         GeneralUIAssetId::CollectDailyGoalRewardDialog);
  dialog.rewards = std::move(rewards);
  dialog.completionHandler = std::move(handler);
  return dialog;
}
ItemSpriteAssetIdConfig CollectDailyGoalRewardDialog::GetIconAssetIdByReward(RewardType rewardType) {
  using Icon = ItemSpriteAssetIdConfig;
  switch (rewardType) {
    case RewardType::Coins: return Icon::CoinSingleIcon;
    case RewardType::GoldenHand: return Icon::GoldenHandBoxIcon;
    case RewardType::XP: return Icon::XpDefaultIcon;
    case RewardType::Undo: return Icon::UndoBoxIcon;
    case RewardType::PointDoubler: return Icon::PointDoublerBoxIcon;
    default: return Icon::None;
  }
}
void CollectDailyGoalRewardDialog::FirstFrame() {
  constexpr float kApart = 130;
  collect->clicked = [this] { Collect(); };
  const auto* item =
      AppManager::GetAssetByName<ObjectTemplate>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::DailyGoalRewardItem);
  std::string words;
  for (size_t i = 0; i < rewards.size(); ++i) {
    const auto type = rewards[i]->type;
    auto& shown = *AppManager::AssetInstantiator().Instantiate<DailyGoalRewardItem>(*item, rewardContainer.Get());
    shown.image->Owner().place.pos.x = kApart * (float(i) - float(rewards.size() - 1) / 2);
    const auto icon = GetIconAssetIdByReward(type);
    if (icon != ItemSpriteAssetIdConfig::None)
      shown.image->art.name = AppManager::GetAssetByName<SpriteAsset>(AssetTypeConfig::ItemSprite, icon)->picture;
    const auto key = AppManager::GetMapedText(TextTypeEnum::RewardLocalSingleText, type);
    words += (i ? ", " : "") + LocalizationManager::GetLocalizedString(key, {rewards[i]->amount()});
  }
  rewardLabel->text = words;
}
void CollectDailyGoalRewardDialog::CollectLeft() {
  for (auto& reward : std::exchange(rewards, {})) Guarded("reward", [&] { reward->Collect(); });
}
void CollectDailyGoalRewardDialog::Collect() {
  if (rewards.empty()) return;
  for (auto& reward : rewards)
    if (reward->type == RewardType::Coins) FlyComingCoins(reward->amount());
  CollectLeft();
  Dismiss();
}
}
