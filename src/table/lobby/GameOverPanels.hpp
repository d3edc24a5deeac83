#pragma once
#include "table/lobby/GameOverController.hpp"

namespace cribbage {
// A part of a step that shows something of the ended game.
class GameOverPart : public Component {
 protected:
  void FirstFrame() final;
  virtual void Show(GameBoard& board) = 0;
};

class GameOverResultPanel : public GameOverPart {
 public:
  Ref<Label> xpLabel, scoreLabel;
  FIELDS(GameOverPart, xpLabel, Optional(scoreLabel))

 private:
  void Show(GameBoard& board) override;
};
class SkunkBonusPanel : public GameOverPart {
 public:
  Ref<Label> xpLabel;
  FIELDS(GameOverPart, xpLabel)

 private:
  void Show(GameBoard& board) override;
};

// Where both players got their points, and the best hand.
class GameOverPanel : public GameOverPart {
 public:
  Ref<Label> playerHandScoreLabel, opponentHandScoreLabel, playerCribScoreLabel, opponentCribScoreLabel;
  Ref<Label> playerPlayScoreLabel, opponentPlayScoreLabel, playerTotalScoreLabel, opponentTotalScoreLabel;
  Ref<Label> bestHandLabel, percentageLabel;
  std::vector<Ref<Object>> cardFaces;
  Ref<Object> topCardFace, bestHand;
  FIELDS(GameOverPart, playerHandScoreLabel, opponentHandScoreLabel, playerCribScoreLabel, opponentCribScoreLabel,
         playerPlayScoreLabel, opponentPlayScoreLabel, playerTotalScoreLabel, opponentTotalScoreLabel, bestHandLabel,
         percentageLabel, cardFaces, topCardFace, bestHand)

 protected:
  void Show(GameBoard& board) override;

 private:
  void ShowBestHand(GameBoard& board);
};

// Also what each could have counted.
class MugginsGameOverPanel : public GameOverPanel {
 public:
  std::vector<Ref<Label>> possibleHandScoreLabels, possibleCribScoreLabel;
  FIELDS(GameOverPanel, possibleHandScoreLabels, possibleCribScoreLabel)

 private:
  void Show(GameBoard& board) override;
};

// The ways out of the summary: on to the lobby, or another game at once.
class EndGameBtnsShowController : public GameOverPart {
 public:
  Ref<Object> logicBtns;
  Ref<Button> _continueBtn, toLobby, playAgain;
  FIELDS(GameOverPart, logicBtns, _continueBtn, toLobby, playAgain)
  void OnContinueBtnPress();

 private:
  void Show(GameBoard& board) override;
  void Leave();
  engine::Task<> PlayAgain();
  GameMode mode{};
};
}
