#pragma once
#include "app/assets/GameAssetConfig.hpp"
#include "ui/Widgets.hpp"

// Numbers and lights of the table.
namespace cribbage {
PegInfo PegLook(bool isPlayer);  // how a side's pegs and numbers look in this run
void ShowPegs(const std::vector<Ref<Picture>>& pegs, bool isPlayer);

// A player's seat; it burns when it is his turn.
class CurrentPlayerIndicator : public Component {
 public:
  bool IsCurrentPlayer() const { return isCurrentPlayer; }
  void SetIsCurrentPlayer(bool current);
  void CurrentPlayerChanged();

 private:
  void FirstFrame() override { CurrentPlayerChanged(); }
  Ref<Object> indicator, hilighedIndicator;
  bool isCurrentPlayer = false;
  FIELDS(Component, indicator, hilighedIndicator, isCurrentPlayer)
};

// A player's score beside the peg board, on a plate that goes with his pegs.
class PlayerScoreIndicator : public Component {
 public:
  void SetScore(int score) { scoreLabel->text = std::to_string(score); }
  void SetBonusActive(bool active) {
    if (bonusObject) bonusObject->SetActive(active);
  }

 private:
  void FirstFrame() override;
  Ref<Label> scoreLabel;
  Ref<Object> bonusObject;
  Ref<Panel> scoreCricle;
  bool isPlayer = false;
  FIELDS(Component, scoreLabel, Optional(bonusObject), scoreCricle, isPlayer)
};

// The running count of the play.
class PlayScoreIndicator : public Component {
 public:
  void SetTotal(int total) { totalLabel->text = std::to_string(total); }

 private:
  Ref<Label> totalLabel;
  FIELDS(Component, totalLabel)
};

// A number of the round's table; "X" where there is none.
class RoundScoreIndicator : public Component {
 public:
  int Score() const { return score; }
  void SetScore(int value);
  void SetActive(bool active);

 private:
  Ref<Label> scoreLabel;
  int score = 0;
  FIELDS(Component, scoreLabel)
};
class PlayerScoresController : public Component {
 public:
  void DoubleScore(int index);

 private:
  std::vector<Ref<RoundScoreIndicator>> Scores;
  FIELDS(Component, Scores)
};
}
