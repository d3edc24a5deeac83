#pragma once
#include "engine/task.hpp"

namespace cribbage {
// A service: a start-up step makes it, Initialize makes it the shared one of its class, and it lives as long as
// the process. What it offers answers sensibly before that too.
class IInitializableService : public engine::Living, public engine::RoutineOwner {
 public:
  virtual engine::Task<> Initialize() = 0;
};

// A service that needs no start of its own.
class ReadyService : public IInitializableService {
 public:
  engine::Task<> Initialize() override { return engine::Finished(); }
};
}
