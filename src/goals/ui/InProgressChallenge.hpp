#pragma once
#include "goals/ui/AbTestChallenges.hpp"
#include "goals/ui/ChallengeController.hpp"

namespace cribbage {
// A running task. What is left of a challenge can be skipped for coins or a video.
class InProgressChallenge : public ChallengeController {
 public:
  Ref<Label> titleLabel, progressLabel;
  Ref<Slider> progressSlider;
  Ref<Button> SkipWithAdsButton;
  Ref<Object> _rewardHolderWithAds, _rewardHolderWithoutAds, _orLabel;
  FIELDS(ChallengeController, titleLabel, progressLabel, progressSlider, Optional(SkipWithAdsButton),
         Optional(_rewardHolderWithAds), Optional(_rewardHolderWithoutAds), Optional(_orLabel))
  void SkipCoins();
  void WatchAds();

 protected:
  void FirstFrame() override;
  void LoadChallenge() override;

 private:
  void Show(const std::string& title, float progress, const std::string& progressString);
  void ShowPrice(int64_t price);
  void PrepareRvFlow();
  void SetActiveRewardHolders(bool withAdsActive);
  void CheckOrLabel();
  void SetButtonsInteractable(bool interactable);
  AbTestChallenges _abTestChallenges;
  // One in each of the two reward areas.
  struct SkipButton {
    Ref<Button> button;
    std::string text;  // before the price
  };
  std::vector<SkipButton> SkipCoinsButtons;
  int64_t shownPrice = 0;
};
}
