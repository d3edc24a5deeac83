#pragma once
#include "table/lobby/DifficultyCard.hpp"

// What the saved game stands at; gone without one.
namespace cribbage {
class ResumeGameMenuButton : public Component {
 public:
  Ref<Label> gameModeLabel, playerScoreLabel, opponentScoreLabel;
  FIELDS(Component, gameModeLabel, playerScoreLabel, opponentScoreLabel)

 private:
  void Created() override;
};

class ResumeGameMenuCard : public Component {
 public:
  Ref<Label> scoreLabel;
  Ref<DifficultyViewData> leagueIcon;
  FIELDS(Component, scoreLabel, leagueIcon)

 private:
  void FirstFrame() override;
};
}
