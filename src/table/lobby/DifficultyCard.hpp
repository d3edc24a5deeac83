#pragma once
#include "progression/LeagueManager.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// The badge of a league.
class DifficultyViewData : public Component {
 public:
  Ref<Label> _leagueNameText;
  Ref<Picture> _leagueIcon, rival;
  Ref<Object> _leagueMultiplyerX2, _leagueMultiplyerX3;
  FIELDS(Component, Optional(_leagueNameText), _leagueIcon, Optional(rival), Optional(_leagueMultiplyerX2),
         Optional(_leagueMultiplyerX3))
  void SetupLeague(LeagueType league);

 protected:
  void Sample() override { SetupLeague(LeagueType::PlutoniumII); }
};

// The face of a card; it may leave with an animation that ends with RemoveAnimationCompleted.
class DifficultyButton : public Component {
 public:
  int difficulty = 0;
  Ref<DifficultyViewData> league;
  FIELDS(Component, league, &DifficultyButton::RemoveAnimationCompleted)
  virtual void Remove(std::function<void()> completionHandler = {});
  virtual void RemoveAnimationCompleted();

 protected:
  void FirstFrame() override;
  void RemoveWith(const char* trigger, std::function<void()> completionHandler);
  std::function<void()> completionHandler;
};

// The opponent of one league, as far as the player has come.
class DifficultyCard : public Component {
 public:
  enum class State { None, Locked, Future, Active, Outdated };
  int difficulty = 0;
  engine::View lockedPrefab, lockedFuturePrefab, activePrefab, outdatedPrefab;
  FIELDS(Component, lockedPrefab, lockedFuturePrefab, activePrefab, outdatedPrefab)
  State CurrentState() const;
  void LoadCard();

 private:
  void FirstFrame() override;
  Ref<DifficultyButton> card;
  State previousState = State::None;
};
}
