#pragma once
#include "ui/ConfirmDialog.hpp"

namespace cribbage {
// Asks before a new game takes the place of a saved one.
class GameInProgressDialog : public ConfirmDialog {
 public:
  enum class Result { Cancel, Start };
  static GameInProgressDialog& Show(std::function<void(Result)> handler);
};
}
