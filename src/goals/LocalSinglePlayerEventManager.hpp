#pragma once
#include "app/Singletons.hpp"
#include "engine/time.hpp"

namespace cribbage {
// FIXME: no local events yet.
class LocalSinglePlayerEventManager : public SingletonComponent<LocalSinglePlayerEventManager> {
 public:
  static engine::Utc LastActivityDateTime() { return engine::TheClock().UtcNow(); }
};
}
