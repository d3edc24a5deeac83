#pragma once
#include "core/rules/Move.hpp"

namespace cribbage {
// Decides what happens; the table only shows it. A move it is told of comes back through ApplyMove.
class IGameContainerDelegate {
 public:
  virtual ~IGameContainerDelegate() = default;
  virtual void GameContainerMakeMove(const Ptr<Move>& move) = 0;
  virtual void OnGameContainerReadyToApplyMoves() = 0;
  virtual void GameContainerRoundSummaryFinished(bool usedDoubler) = 0;
  virtual void GameContainerExitGame() = 0;
};

// The delegate until a controller takes its place.
class NullGameContainerDelegate : public IGameContainerDelegate {
 public:
  static NullGameContainerDelegate& Instance() {
    static NullGameContainerDelegate instance;
    return instance;
  }
  void GameContainerMakeMove(const Ptr<Move>&) override {}
  void OnGameContainerReadyToApplyMoves() override {}
  void GameContainerRoundSummaryFinished(bool) override {}
  void GameContainerExitGame() override {}
};
}
