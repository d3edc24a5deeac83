#include "goals/achievements/AchievementItemBlock.hpp"

#include "app/AppManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/assets/GameAssetConfig.hpp"
#include "goals/achievements/AchievementManager.hpp"
#include "goals/achievements/AchievementRewardController.hpp"
#include "goals/achievements/PrizeBoxStateView.hpp"
#include "progression/profile/PlayerProfileDialog.hpp"

namespace cribbage {
REGISTER(AchieveStarItem)
REGISTER(AchievementItemBlock)
using Strategy = ProgressStrategyType;

void AchieveStarItem::SetState(bool earned) {
  enabledStar->SetActive(earned);
  disabledStar->SetActive(!earned);
}
// Made once; a later tier may need fewer.
static void ShowSteps(Object& parent, const std::string& view, int all, int done) {
  while (int(parent.Children().size()) < all) engine::Make(view, parent);
  int index = 0;
  for (auto* step : parent.GetAllInChildren<AchieveStarItem>(true)) {
    step->Owner().SetActive(index < all);
    step->SetState(index++ < done);
  }
}

// A picture that suits what is counted.
static const char* FigureOf(const AchievementTier& tier) {
  switch (const auto& strategy = tier.ProgressTrackingStrategy; strategy.Id) {
    case Strategy::GameOutcome:
      if (strategy.Parameters.contains("SkunkOnly") || strategy.Parameters.contains("DoubleSkunkOnly"))
        return "avatar-Skunk";
      return strategy.Parameters.contains("LeagueId") ? "crown" : "trophy-gold";
    case Strategy::None:
    case Strategy::GameOutcomeStreak: return "trophy-gold";
    case Strategy::GameOutcomeDailyStreak:
    case Strategy::LoginDay:
    case Strategy::LoginDayStreak: return "lantern";
    case Strategy::EarnPoints:
    case Strategy::ExactRound:
    case Strategy::LastCard31:
    case Strategy::PowerupUsed: return "trophy-cards";
    case Strategy::GameScore121:
    case Strategy::PassTheOpponent: return "trophy-pegs";
    case Strategy::CompleteChallenge:
    case Strategy::CompleteChallengeDailyStreak:
    case Strategy::CompleteDailyGoal:
    case Strategy::CompleteDailyGoalDailyStreak:
    case Strategy::EarnMedals: return "trophy-star";
    case Strategy::RewardedAdWatched:
    case Strategy::SkipChallenge: return "gift";
    case Strategy::EarnCrowns:
    case Strategy::EarnCrownsCurrentSeason:
    case Strategy::TournamentTop:
    case Strategy::TournamentTopStreak:
    case Strategy::TournamentPointsEarned: return "crown";
  }
  return "trophy-gold";
}
// A week at most fits on the shelf, day by day.
static bool ShowsDays(const AchievementTier& tier) {
  const auto& strategy = tier.ProgressTrackingStrategy;
  const bool isStreak = strategy.Id == Strategy::GameOutcomeDailyStreak || strategy.Id == Strategy::LoginDayStreak ||
                        strategy.Id == Strategy::CompleteChallengeDailyStreak ||
                        strategy.Id == Strategy::CompleteDailyGoalDailyStreak;
  return isStreak && strategy.Count() <= 7;
}

void AchievementItemBlock::SetupItemBlock(const ActiveAchievementItem& item) {
  achieveID = item.AchieveID();
  achieveTitleAndRank->text = item.Title();
  achieveDescription->text = item.Description();
  figure->art.name = FigureOf(item.AchievementItemSpecification().Tiers.front());
  figure->tint = item.CurrentTier() == 0 ? unearned : engine::kWhite;
  ShowSteps(*starParent, "AchieveStarItem", item.TotalTiers(), item.CurrentTier());
  ShowProgress(item);
  canBeClaimed = item.IsCompleted() && !item.IsFinished() && !AchievementRewardController::IsUnderWay(item);
  ShowReward(item.CurrentRewardItemData(), item.IsFinished());
  claimButton->interactable = canBeClaimed;
  Owner().Get<Machine>()->Set("claim", canBeClaimed);
}
void AchievementItemBlock::ShowProgress(const ActiveAchievementItem& item) {
  const bool showsDays = !item.IsFinished() && ShowsDays(item.Tier());
  const int target = item.TargetProgress(), progress = std::clamp(item.CurrentProgress(), 0, target);
  bar->Owner().SetActive(!showsDays);
  days->SetActive(showsDays);
  bar->SetProgressBarValue(float(progress), float(target));
  if (showsDays) ShowSteps(*days, "AchieveDayItem", target, progress);
}

static std::string PictureOf(const AchievementRewardItem& reward) {
  const auto* pictures = AppManager::GetAssetByName<GameAssetConfig>(AssetTypeConfig::GeneralGameAsset);
  if (!pictures || reward.Id.empty()) return {};
  return pictures->GetAssetSprite(reward.Type == AchieveRewardType::LootBox
                                      ? AchievementRewardController::GetRewardBoxAssetIdByRewardId(reward.Id)
                                      : reward.Id);
}
void AchievementItemBlock::ShowReward(const AchievementRewardItem& reward, bool isFinished) {
  finishedObject->SetActive(isFinished);
  claimButton->Owner().SetActive(!isFinished);
  const bool isPack = reward.Type == AchieveRewardType::CoinPack;  // it keeps its picture
  const auto picture = PictureOf(reward);
  for (auto& panel : rewardItems->Children()) {
    const bool shown = panel->name == Name(reward.Type) && (isPack || !picture.empty());
    panel->SetActive(shown);
    if (shown && !isPack) panel->GetInChildren<Picture>()->art.name = picture;
  }
}

void AchievementItemBlock::Created() {
  claimButton->clicked = [this] { ClimeRewardButtonPress(); };
}
void AchievementItemBlock::ClimeRewardButtonPress() {
  NotificationManager::PostNotification(this, PlayerProfileDialog::FinishStep);
  if (const auto* item = AchievementManager::Find(achieveID)) PrizeBoxStateView::Show(*item);
}

// A machine forgets while its page is hidden.
void AchievementItemBlock::Enabled() { Owner().Get<Machine>()->Set("claim", canBeClaimed); }
void AchievementItemBlock::Disabled() {
  if (wasSeen) NotificationManager::PostNotification(this, Notifications::ACHIEVEMENT_REMOVE_NEW, achieveID);
}
void AchievementItemBlock::Frame() {
  if (wasSeen || !viewPortParent) return;
  const auto window = viewPortParent->Bounds();
  const float middle = Owner().Bounds().Center().y;
  wasSeen = middle > window.y && middle < window.y + window.h;
}

void AchievementItemBlock::Sample() {
  cribbage::AchievementItemSpecification sample{.Id = "sample", .Title = "Evening after evening"};
  sample.Description = "Play {Count} days in a row";
  for (int days : {3, 7, 14})
    sample.Tiers.push_back(
        {.ProgressTrackingStrategy = {ProgressStrategyType::GameOutcomeDailyStreak, {{"Count", days}}},
         .Reward = {.Type = AchieveRewardType::CoinPack}});
  ActiveAchievementItem item(sample);
  item.Begin({.currentTier = 1, .trackingState = {{"trackingState", 4}, {"trackingStateData", "2026-12-23"}}});
  SetupItemBlock(item);
}
}
