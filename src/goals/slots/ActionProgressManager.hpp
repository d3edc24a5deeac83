#pragma once
#include "app/Singletons.hpp"
#include "goals/slots/ActionProgression.hpp"

namespace cribbage {
// Lets the counters of the player's goals look at each move.
class ActionProgressManager : public SingleToneClass<ActionProgressManager>, public engine::Living {
 public:
  static constexpr NotificationName UPDATE_PROGRESS{"ap:update"};  // data: the counter
  ActionProgressManager();
  // Null, with a line in the log, for an action that nobody knows. Without the manager it counts nothing.
  Ptr<ActionProgression> AddActionProgress(const ActionProgressData& apData, bool addToManager);
  void MarkForRemove(const Ptr<ActionProgression>& counter);  // it hears no other move

 private:
  void NotificationListener(const GameNotificationMove& shown);
};
}
