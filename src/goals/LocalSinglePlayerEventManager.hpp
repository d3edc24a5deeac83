#pragma once
#include "app/Singletons.hpp"
#include "backend/PlayFabManager.hpp"

namespace cribbage {
// FIXME: no local events yet.
class LocalSinglePlayerEventManager : public SingletonComponent<LocalSinglePlayerEventManager> {
 public:
  static engine::Utc LastActivityDateTime() { return PlayFabManager::LastSession(); }
};
}
