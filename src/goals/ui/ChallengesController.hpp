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
  bool isSideMenuPlace = false;  // beside the menu of the table, where that is served
  Ref<Object> challengesPanel;
  Ref<Object> alone;  // keeps a single card company
  engine::View challengeCardPrefab, dailyGoalCardPrefab, secondDailyGoalCardPrefab, weeklyGoalCardPrefab;
  FIELDS(Component, Optional(challengesPanel), Optional(alone), isSideMenuPlace, challengeCardPrefab,
         dailyGoalCardPrefab, secondDailyGoalCardPrefab, weeklyGoalCardPrefab)

 protected:
  void Created() override;
  void FirstFrame() override;

 private:
  void SetCellSizeByThreeDialog();
  void CheckForActiveInSideMenu();
  void ObserveActions();
  void LoadCards();
  void AddGoalCards();
  void AddTemporaryGoalCard();
  void KeepCompany();
  void Speak();
};
}
