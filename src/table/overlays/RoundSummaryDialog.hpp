#pragma once
#include "core/rules/GameBoard.hpp"
#include "progression/social/ShareDialogController.hpp"
#include "table/look/CardRow.hpp"
#include "table/overlays/Indicators.hpp"
#include "table/powerups/PowerupButton.hpp"

namespace cribbage {
// What each player made in a round, and the player's best cards of it.
class RoundSummaryDialog : public ShareDialogController {
 public:
  void ShowSummaryForBoard(GameBoard& shown);
  // Also one that was used before the game was left and resumed.
  bool usedDoubler() const;

 private:
  using Cells = std::vector<Ref<RoundScoreIndicator>>;  // the player's, then the opponent's
  void Created() override;
  void FirstFrame() override;
  void Enabled() override;
  void Disabled() override;
  void Sample() override;
  int IndexOf(int playerId) const;
  void ShowScores();
  void ShowBestHolding();
  void ShowPointDoubler(bool ftueOK);
  void IntroduceDoubler();
  Ref<Label> roundSummaryLabel, outScoredTitleLabel, percentageLabel, pointsLabel;
  Cells handScoreLabels, cribScoreLabels, playScoreLabels, totalScoreLabels;
  std::vector<Ref<Picture>> playerPegs, enemyPegs;
  Ref<CardRow> cardFaces, topCardFace;
  Ref<Object> cribRow;
  Ref<Button> done;
  Ref<PointDoublerButton> pointDoublerButton;
  FIELDS(ShareDialogController, roundSummaryLabel, outScoredTitleLabel, percentageLabel, pointsLabel, handScoreLabels,
         cribScoreLabels, playScoreLabels, totalScoreLabels, playerPegs, enemyPegs, cardFaces, topCardFace, cribRow,
         done, pointDoublerButton)
  Ptr<GameBoard> board;
};
}
