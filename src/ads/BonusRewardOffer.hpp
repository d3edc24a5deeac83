#pragma once
#include "ui/DialogPopup.hpp"

namespace cribbage {
// One reward under glass, for a video. The fewer were taken, the more games lie between two offers.
class BonusRewardOffer : public PresentableCanvas {
 public:
  static void SetupOffer();  // after each login
  static void CountFinishedGame();
  static void GetNextBonusType();       // draws the next reward
  static void SetNextShowParametres();  // and how many games it waits
  static bool CanShowView();
  static bool Show(std::function<void()> callback);  // always true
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
