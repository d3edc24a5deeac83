#pragma once
#include "base/archive.hpp"
#include "engine/living.hpp"
#include "goals/Counting.hpp"

namespace cribbage {
// A running task: it hears what happens in games until its observers are removed.
class TaskCounter : public Saved, public engine::Living {
 public:
  int counter = 0, gameCount = 0;

 protected:
  void Observe(const CountedTask& task);  // and nothing else any more
  virtual std::optional<CountedTask> Task() const = 0;
  virtual bool CountsIn(const GameBoard&) const { return true; }
  virtual void Add(int value) = 0;
  virtual void Reset() = 0;

 private:
  void OnMove(const GameNotificationMove& shown);
};
}
