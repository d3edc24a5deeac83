#pragma once
#include "base/counted.hpp"
#include "engine/living.hpp"

namespace cribbage {
// What a popup entry hands out when it opens its dialog; its copies are one wait. Waiters ask each frame:
// co_await Until([wait] { return wait.IsComplete(); }). A dialog that is destroyed counts as answered.
class WaitForDialogResult {
 public:
  WaitForDialogResult() = default;
  explicit WaitForDialogResult(const engine::Living& dialog) { Watch(dialog); }
  // It ends with this dialog, too: that may go with its scene.
  void Watch(const engine::Living& dialog) const { state->dialog = dialog, state->hasDialog = true; }
  void Complete() const { state->complete = true; }
  bool IsComplete() const { return state->complete || (state->hasDialog && !state->dialog); }

 private:
  struct State : Counted {
    bool complete = false, hasDialog = false;
    engine::Ref<const engine::Living> dialog;
  };
  Ptr<State> state = New<State>();
};
}
