#pragma once
#include "app/Singletons.hpp"

namespace cribbage {
// FIXME: nobody plays online yet.
class ConnectionManager : public SingletonComponent<ConnectionManager> {
 public:
  static bool InRoom() { return false; }
  static void CompleteGame() {}
};
class RematchController : public engine::Component {
 public:
  bool IsRematch = false;
};
}
