#pragma once
#include "app/records/AchievementConfig.hpp"
#include "ui/widgets/ProgressBar.hpp"

namespace cribbage {
class ActiveAchievementItem;

// One star on a plinth, or one day of a streak.
class AchieveStarItem : public Component {
 public:
  void SetState(bool earned);

  Ref<Object> enabledStar, disabledStar;
  FIELDS(Component, enabledStar, disabledStar)
};

// A trophy on its shelf.
class AchievementItemBlock : public Component {
 public:
  std::string achieveID;
  void SetupItemBlock(const ActiveAchievementItem& item);
  void SetScrollViewport(Object& viewport) { viewPortParent = viewport; }
  bool CanBeClaimed() const { return canBeClaimed; }

  Ref<Label> achieveTitleAndRank, achieveDescription;
  Ref<Picture> figure;
  Ref<Object> starParent, days, rewardItems, finishedObject;
  Ref<ProgressBar> bar;
  Ref<Tap> claimButton;
  engine::Color unearned;  // of the figure, before its first star
  FIELDS(Component, achieveID, achieveTitleAndRank, achieveDescription, figure, starParent, days, rewardItems,
         finishedObject, bar, claimButton, unearned)

 protected:
  void Created() override;
  void Enabled() override;
  void Disabled() override;
  void Frame() override;
  void Sample() override;

 private:
  void ShowProgress(const ActiveAchievementItem& item);
  void ShowReward(const AchievementRewardItem& reward, bool isFinished);
  void ClimeRewardButtonPress();

  Ref<Object> viewPortParent;
  bool canBeClaimed = false, wasSeen = false;
};
}
