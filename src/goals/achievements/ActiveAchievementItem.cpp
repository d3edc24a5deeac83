#include "goals/achievements/ActiveAchievementItem.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/utils/StringExtensions.hpp"
#include "goals/achievements/TrackingStrategy.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/LevelManager.hpp"

namespace cribbage {
void AchivementStateData::Fields(Archive& a) {
  a("currentTier", currentTier), a("achieveFinished", achieveFinished), a("trackingState", trackingState);
}

ActiveAchievementItem::ActiveAchievementItem(cribbage::AchievementItemSpecification specification)
    : specification(std::move(specification)) {}

bool ActiveAchievementItem::FitsPlayer() const {
  const auto& needed = specification.UnlockRequirements;
  return LevelManager::level() >= needed.MinExpLevel && LeagueManager::CurrentLeague() >= needed.MinLeague;
}
void ActiveAchievementItem::Begin(AchivementStateData from) {
  state = std::move(from);
  state.achieveFinished = state.currentTier >= TotalTiers();
  isUnlocked = true;
  progressTrackingStrategy.reset();
  if (state.achieveFinished) return;
  const auto& counted = Tier().ProgressTrackingStrategy;
  progressTrackingStrategy = MakeStrategy(counted.Id);
  progressTrackingStrategy->Initialize(counted.Parameters, state.trackingState);
  state.trackingState = progressTrackingStrategy->StateForSerialization();  // which crowns there were is asked once
  progress = progressTrackingStrategy->OnProgressChanged.Subscribe([this] { AchieveProgressChanged(); });
}
void ActiveAchievementItem::AchieveProgressChanged() {
  state.trackingState = progressTrackingStrategy->StateForSerialization();
  NotificationManager::PostNotification({}, Notifications::ACHIEVEMENT_UPDATE, this);
  if (IsCompleted()) NotificationManager::PostNotification({}, Notifications::ACHIEVEMENT_COMPLETE, Title());
}

const AchievementTier& ActiveAchievementItem::Tier() const {
  return specification.Tiers.at(size_t(std::min(state.currentTier, TotalTiers() - 1)));
}
int ActiveAchievementItem::CurrentProgress() const {
  if (progressTrackingStrategy) return progressTrackingStrategy->CurrentValue();
  return isUnlocked ? TargetProgress() : 0;
}
bool ActiveAchievementItem::IsCompleted() const {
  return isUnlocked && (!progressTrackingStrategy || progressTrackingStrategy->IsCompleted());
}

static std::string WithWhiteTarget(std::string text) {
  if (const auto from = text.find('{'); from != text.npos) {
    text.insert(from, "<color=white>");
    if (const auto to = text.find('}'); to != text.npos) text.insert(to + 1, "</color>");
  }
  return text;
}
std::string ActiveAchievementItem::Description() const {
  const auto& counted = Tier().ProgressTrackingStrategy;
  const int rounds = counted.Id == ProgressStrategyType::GameOutcome ? counted.Parameters.value("RoundsLimit", 0) : 0;
  return StringExtensions::FormatString(
      WithWhiteTarget(Tier().Description.empty() ? specification.Description : Tier().Description),
      {{"Count", std::to_string(TargetProgress())}, {"RoundsLimit", std::to_string(rounds)}});
}

void ActiveAchievementItem::DebugCompleteCurrentTier() {
  if (progressTrackingStrategy) progressTrackingStrategy->DebugCompleteCurrentTier();
}
void ActiveAchievementItem::DebugSetLastButOneProgress() {
  if (progressTrackingStrategy) progressTrackingStrategy->DebugSetLastButOneProgress();
}
}
