#pragma once
#include "table/lobby/GameOverTally.hpp"

namespace cribbage {
// Lets the player choose between the reward and its double before anything is counted.
class ABGameOverTally : public GameOverTally {
 public:
  Ref<Object> x2Image, rewardBTestPanel;
  Ref<Button> standartButton, rewardBTestX2Button;
  FIELDS(GameOverTally, x2Image, rewardBTestPanel, standartButton, rewardBTestX2Button)
  void StartPointCharge(bool doubleXP);
  void StartAtOnce();
  void WatchVideoAd() override;
  void Tapped() override;

 private:
  void Show(GameBoard& board) override;
  void OfferChoice();
  bool pointCharged = false, isChoice = false, isWatching = false;
};
}
