#pragma once
#include "goals/ui/AbTestChallenges.hpp"
#include "goals/ui/ChallengeController.hpp"

namespace cribbage {
class ChallengesDialog;

// A task that is done. Collected, a challenge's medal goes to the others, and a goal's gift is opened.
class CompletedChallenge : public ChallengeController {
 public:
  static constexpr double TIMEOUT_TIME = 3;
  static constexpr int TEST_REWARD_COINS_COUNT = 10;  // for a video
  Ref<Label> titleLabel, _watchAdsCountText;
  Ref<Button> _watchAdsButton;
  Ref<Object> _collectRewardWithAdsTf, _panelWithAdsTf, _collectRewardWithoutAdsTf;
  FIELDS(ChallengeController, Optional(titleLabel), Optional(_watchAdsButton), Optional(_watchAdsCountText),
         Optional(_collectRewardWithAdsTf), Optional(_panelWithAdsTf), Optional(_collectRewardWithoutAdsTf))
  void StartCollectChallenge();
  void CollectChallenge();
  void CollectAnimationCompleted();
  void BlockAdsButton();
  void WatchAdsButtonPressHandler();
  void SetCollectButtonsState(bool withAds);

 protected:
  void FirstFrame() override;

 private:
  void PrepareVideo();
  void OfferVideo();
  void WatchAds();
  void SendMedal();
  engine::Routine CollectGift(Ptr<ActiveDailyGoal> completed);
  void ShowGift(const std::string& grantedItemId);
  void Stay(const std::string& error);  // it can be collected again
  void AllowDismissal();
  Ref<ChallengesDialog> dialog;
  AbTestChallenges _abTestChallenges;
};
}
