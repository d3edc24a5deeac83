#pragma once
#include "base/enums.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
ENUMERATION(ChallengesSource, Open, MainMenu, InGame, GameOver, MainMenuButton)  // where it was opened from

// What stands in the dialog: a card for the challenge, and one for each goal that runs.
class ChallengesController : public Component {
 public:
  ChallengesSource source{};
  bool isFTUE = false, actionPerformed = false;
  Ref<Object> challengesPanel;
  engine::View challengeCardPrefab, dailyGoalCardPrefab, secondDailyGoalCardPrefab, weeklyGoalCardPrefab;
  FIELDS(Component, Optional(challengesPanel), challengeCardPrefab, dailyGoalCardPrefab, secondDailyGoalCardPrefab,
         weeklyGoalCardPrefab)

 protected:
  void Created() override;
  void FirstFrame() override;

 private:
  void SetCellSizeByThreeDialog();
  void ObserveActions();
  void LoadCards();
  void AddGoalCards();
  void AddTemporaryGoalCard();
};
}
