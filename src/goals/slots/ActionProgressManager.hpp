#pragma once
#include "app/Singletons.hpp"
#include "goals/slots/ActionProgression.hpp"

namespace cribbage {
// FIXME: nothing is counted yet.
class ActionProgressManager : public SingleToneClass<ActionProgressManager> {
 public:
  // Null, with a line in the log, for an action that nobody knows. Without the manager it counts nothing.
  Ptr<ActionProgression> AddActionProgress(const ActionProgressData&, bool) { return {}; }
};
}
