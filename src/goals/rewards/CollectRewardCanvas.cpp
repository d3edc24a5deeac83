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
SCREEN(gift, "the gift of a goal") { CollectDailyGoalRewardDialog::Show(New<UndoPowerupReward>(3), {}); }

void XPRewardControl::SetReward(const Reward& bonus) { _rewardLabel->text = FormatText("{0} HRS", {bonus.amount()}); }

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
  const auto collected = std::exchange(reward, {});
  if (!collected) return;  // a second finger
  if (collected->type == RewardType::Coins) FlyComingCoins(collected->amount());
  Guarded("reward", [&] { collected->Collect(); });
  Dismiss();
}

std::optional<WaitForDialogResult> CollectRewardController::ShowPopup() {
  const WaitForDialogResult closed;
  auto& canvas = CollectRewardCanvas::Show(_reward, [handler = std::exchange(_handler, {}), closed] {
    if (handler) Guarded("reward", handler);
    closed.Complete();
  });
  closed.Watch(canvas);
  return closed;
}

CollectDailyGoalRewardDialog& CollectDailyGoalRewardDialog::Show(Ptr<Reward> reward, std::function<void()> handler) {
  auto& dialog = *LoadView<CollectDailyGoalRewardDialog>(AssetTypeConfig::GeneralUIView,
                                                         GeneralUIAssetId::CollectDailyGoalRewardDialog);
  dialog.reward = std::move(reward);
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
  collect->clicked = [this] { Collect(); };
  const auto* item =
      AppManager::GetAssetByName<ObjectTemplate>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::DailyGoalRewardItem);
  auto& shown = *AppManager::AssetInstantiator().Instantiate<DailyGoalRewardItem>(*item, rewardContainer.Get());
  const auto icon = GetIconAssetIdByReward(reward->type);
  if (icon != ItemSpriteAssetIdConfig::None)
    shown.image->art.name = AppManager::GetAssetByName<SpriteAsset>(AssetTypeConfig::ItemSprite, icon)->picture;
  const auto key = AppManager::GetMapedText(TextTypeEnum::RewardLocalSingleText, reward->type);
  rewardLabel->text = LocalizationManager::GetLocalizedString(key, {reward->amount()});
}
void CollectDailyGoalRewardDialog::Collect() {
  const auto collected = std::exchange(reward, {});
  if (!collected) return;
  if (collected->type == RewardType::Coins) FlyComingCoins(collected->amount());
  Guarded("reward", [&] { collected->Collect(); });
  Dismiss();
}
}
