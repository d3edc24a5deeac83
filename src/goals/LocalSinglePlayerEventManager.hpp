#pragma once
#include "app/Singletons.hpp"

namespace cribbage {
// FIXME: no local events yet.
class LocalSinglePlayerEventManager : public SingletonComponent<LocalSinglePlayerEventManager> {};
}
