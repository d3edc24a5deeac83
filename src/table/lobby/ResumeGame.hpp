#pragma once
#include "table/lobby/DifficultyCard.hpp"
#include "table/look/PegTracks.hpp"

// What the saved game stands at; gone without one.
namespace cribbage {
class ResumeGameMenuButton : public Component {
 public:
  Ref<PegTracks> board;
  Ref<Label> gameModeLabel, playerScoreLabel, opponentScoreLabel;
  Ref<Picture> them;
  FIELDS(Component, board, gameModeLabel, playerScoreLabel, opponentScoreLabel, them)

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
