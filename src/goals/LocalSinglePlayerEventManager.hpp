#pragma once
#include "app/PlayFabSessions.hpp"
#include "app/Singletons.hpp"

namespace cribbage {
// FIXME: no local events yet.
class LocalSinglePlayerEventManager : public SingletonComponent<LocalSinglePlayerEventManager> {
 public:
  static engine::Utc LastActivityDateTime() { return PlayFabSessions::LastSession(); }
};
}
