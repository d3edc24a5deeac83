#pragma once
#include "app/ItemTypes.hpp"
#include "ui/DialogPopup.hpp"

namespace cribbage {
// One reward under glass, for a video. The fewer were taken, the more games lie between two offers.
class BonusRewardOffer : public PresentableCanvas {
 public:
  enum class UserActionType { Start, Accept, Reject, RejectTwice };
  static void SetupOffer();  // after each login
  static void CountFinishedGame();
  static void GetNextBonusType();       // draws the next reward
  static void SetNextShowParametres();  // and how many games it waits
  static bool CanShowView();
  static bool SholdWeShowOfferUsingNewRVConfig();
  static bool Show(std::function<void()> callback);  // always true
  void PressDismissButton();

  Ref<Label> topTitleText, rewardText;
  Ref<Picture> bonusImage;
  Ref<Button> close, watchBtn, collectBtn;
  Trigger dismissAnimationCollect{"DismissAnimationCollect"};
  FIELDS(PresentableCanvas, topTitleText, rewardText, bonusImage, close, watchBtn, collectBtn, dismissAnimationCollect)
  void Dismiss() override;

 protected:
  void FirstFrame() override;
  void Sample() override;

 private:
  void WatchVideoAd();
  void VideoWatchSucessfull();
  void CollectBtnPress();
  std::string OfferType() const;
  // Its own: another may be drawn while it is open.
  RewardType type = RewardType::Coins;
  int amount = 0;
  std::string item;
  std::shared_ptr<std::string> earned = std::make_shared<std::string>();
};

// Its entry in the lobby's queue.
class BonusRewardPopup : public DialogPopup {
 public:
  int GetPriority() const override { return 9; }

 protected:
  bool IsDue() override;
  PresentableCanvas* Open() override;
};
}
