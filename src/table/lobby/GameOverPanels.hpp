#pragma once
#include "table/lobby/GameOverController.hpp"
#include "table/lobby/RewardLabels.hpp"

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
  Ref<Label> manualCountPointsLabel, autoCountPointsLabel;  // who has counted the best hand
  Ref<Label> percentageLabel;
  std::vector<Ref<Object>> cardFaces;
  Ref<Object> topCardFace, bestHand;
  std::vector<Ref<Picture>> enemyPegs, playerPegs;
  Ref<Object> start;  // what both began with
  FIELDS(GameOverPart, playerHandScoreLabel, opponentHandScoreLabel, playerCribScoreLabel, opponentCribScoreLabel,
         playerPlayScoreLabel, opponentPlayScoreLabel, playerTotalScoreLabel, opponentTotalScoreLabel,
         manualCountPointsLabel, autoCountPointsLabel, percentageLabel, cardFaces, topCardFace, bestHand, enemyPegs,
         playerPegs, Optional(start))

 protected:
  void Show(GameBoard& board) override;

 private:
  void ShowBestHand(GameBoard& board);
  void ShowHeadStart(const GameBoard& board);
  void ShowTournament(GameBoard& board);
};

// Also what each could have counted.
class MugginsGameOverPanel : public GameOverPanel {
 public:
  std::vector<Ref<Label>> possibleHandScoreLabels, possibleCribScoreLabel;
  FIELDS(GameOverPanel, possibleHandScoreLabels, possibleCribScoreLabel)

 private:
  void Sample() override {
    for (auto* labels : {&possibleHandScoreLabels, &possibleCribScoreLabel})
      for (auto& label : *labels) label->text = "66";
  }
  void Show(GameBoard& board) override;
};

// The coins of the game.
class LevelUpAnimation : public GameOverPart {
 public:
  Ref<CoinRewardLabel> coinReward;
  FIELDS(GameOverPart, Optional(coinReward))

 private:
  void Show(GameBoard& board) override {
    if (coinReward && board.Statistics()) coinReward->SetAmount(board.Statistics()->currency);
  }
};

// The mode that a game has unlocked.
class UnlockedReward : public Component {
 public:
  Ref<Object> mugginsAward, shotgunAward;
  FIELDS(Component, mugginsAward, shotgunAward)
  void SetUnlockId(std::string_view unlockId);
};
}
