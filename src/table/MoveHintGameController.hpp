#pragma once
#include "app/Service.hpp"

namespace cribbage {
struct MoveHintAbTest {};
// FIXME: no move hints yet.
class MoveHintGameController : public ReadyService {
 public:
  explicit MoveHintGameController(MoveHintAbTest) {}
  static bool IsActiveAbTest() { return false; }
  static bool MoveHintIsAvailable() { return false; }
};
}
