#pragma once
#include "core/rules/GameBoard.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// The end of a game, step by step: result, skunk, summary, experience. The states of its template choose the order and
// call UpdateState with their names; it shows the step of that name and goes on when the step has ended.
class GameOverController : public PresentableCanvas {
 public:
  static GameOverController& Show(GameBoard& gameBoard, std::function<void()> completionHandler);
  void UpdateState(const std::string& state);

  engine::View winPrefab, losePrefab, skunkPrefab, doubleSkunkPrefab, gameSummaryPrefab;
  engine::View tallyPrefab, tallyActiveSubscriptionPrefab, tallyWithXPBonusPrefab;
  engine::View tallyActiveSubscriptionWithXPBonusPrefab;
  engine::View animControllerReordered;
  FIELDS(PresentableCanvas, winPrefab, losePrefab, skunkPrefab, doubleSkunkPrefab, gameSummaryPrefab, tallyPrefab,
         tallyActiveSubscriptionPrefab, tallyWithXPBonusPrefab, tallyActiveSubscriptionWithXPBonusPrefab,
         animControllerReordered)

 protected:
  void FirstFrame() override;
  void Sample() override;

 private:
  void Continue();
  const engine::View* StepOf(const std::string& state) const;
  void ShowStep(const engine::View& step, std::function<void()> completed);
  engine::Task<> ShowSummary();
  engine::Routine LoadNewInventory();
  Ptr<GameBoard> gameBoard;
  bool reordered = false;  // the experience comes before the summary
};

// Stands on every step and tells when its animation has ended.
class GameOverAnimation : public Component {
 public:
  Ptr<GameBoard> gameBoard;
  std::function<void()> onCompleted;
  void Complete();

 protected:
  void Sample() override;
};

// A tap hurries the rest of the step.
class TimeLord : public Component {
 public:
  bool Solid() const override { return true; }
  bool Pointer(const engine::PointerEvent& event) override;

 private:
  void Destroyed() override;
  bool hurries = false;
};
}
