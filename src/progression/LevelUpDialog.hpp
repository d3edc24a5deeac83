#pragma once
#include <functional>

#include "ui/InertPopup.hpp"

namespace cribbage {
class GameBoard;

// FIXME: no level-up dialog yet; the handler hears at once that it is closed.
class LevelUpDialog : public InertPopup<5> {
 public:
  static void Show(int64_t, const GameBoard&, const std::function<void()>& closed) { closed(); }
};
}
