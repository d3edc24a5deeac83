#pragma once
#include "engine/task.hpp"

namespace cribbage {
// FIXME: no other game is promoted yet.
struct CrossPromoController {
  static engine::Task<> Initialize() { return engine::Finished(); }
};
}
