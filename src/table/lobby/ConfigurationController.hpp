#pragma once
#include "app/NotificationName.hpp"
#include "core/rules/GameConfiguration.hpp"
#include "engine/scroll.hpp"
#include "table/lobby/DifficultyCard.hpp"

namespace cribbage {
// Where a player chooses the opponent: a card for each league.
class ConfigurationController : public Component {
 public:
  static constexpr NotificationName LeagueUpdatedNotification{"configControllerLeagueUpdated"};
  static inline bool hasPurchase = false;  // the inventory is out of date
  GameConfiguration Configuration;

  void SelectDifficultyLevel(int level);
  static void StartGame(const GameConfiguration& configuration);
  void CenterOnActiveCard(bool animate);

  Ref<engine::Toggle> cardCountToggle;
  Ref<engine::Scroll> scrollRect;
  Ref<Object> difficultyCards;
  engine::View difficultyCardPrefab{"DifficultyCard"};
  float difficultyUnlockedDelay = 1, recenterAnimationDuration = .25f;
  FIELDS(Component, cardCountToggle, scrollRect, difficultyCards, difficultyCardPrefab, difficultyUnlockedDelay,
         recenterAnimationDuration)

 protected:
  void Created() override;
  void FirstFrame() override;

 private:
  void SetUpCounting();
  void DealCards();
  engine::Routine CenterAfterLayout();
  void OnLeagueUpReady();
  std::vector<Ref<DifficultyCard>> cards;
};

// Back to the lobby, with what was bought.
class MainMenuButton : public Component {
  void FirstFrame() override;
  void Leave();
};
}
