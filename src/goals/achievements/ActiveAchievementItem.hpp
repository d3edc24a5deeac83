#pragma once
#include "app/records/AchievementConfig.hpp"
#include "base/counted.hpp"
#include "goals/achievements/IProgressTrackingStrategy.hpp"

namespace cribbage {
// How far a player is with an achievement.
struct AchivementStateData {
  int currentTier = 0;  // after the last one: their number
  bool achieveFinished = false;
  Json trackingState;  // of the tier's strategy; null before it has begun
  void Fields(Archive& a);
};

// One achievement of the player, and the data of the achievements' notifications. Locked until it begins.
class ActiveAchievementItem : public Counted {
 public:
  explicit ActiveAchievementItem(AchievementItemSpecification specification = {});
  void Begin(AchivementStateData state);  // counts from there
  const AchivementStateData& State() const { return state; }
  bool FitsPlayer() const;  // level and league are reached

  const std::string& AchieveID() const { return specification.Id; }
  const std::string& Title() const { return specification.Title; }
  const cribbage::AchievementItemSpecification& AchievementItemSpecification() const { return specification; }
  std::string Description() const;  // of the tier, with its target in white
  int CurrentTier() const { return state.currentTier; }
  int TotalTiers() const { return int(specification.Tiers.size()); }
  int CurrentProgress() const;
  int TargetProgress() const { return Tier().ProgressTrackingStrategy.Count(); }
  bool IsUnclocked() const { return isUnlocked; }
  bool IsCompleted() const;  // its tier has been reached
  bool IsFinished() const { return !isUnlocked || state.achieveFinished; }
  const AchievementTier& Tier() const;  // the last one when it is finished
  const AchievementRewardItem& CurrentRewardItemData() const { return Tier().Reward; }

  void DebugCompleteCurrentTier();
  void DebugSetLastButOneProgress();

 private:
  void AchieveProgressChanged();

  cribbage::AchievementItemSpecification specification;
  AchivementStateData state;
  std::unique_ptr<IProgressTrackingStrategy> progressTrackingStrategy;  // null while nothing counts
  Subscription progress;
  bool isUnlocked = false;
};
}
