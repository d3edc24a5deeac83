#pragma once
#include "app/Singletons.hpp"

namespace cribbage {
// FIXME: events reach nobody until analytics are built.
class AppsFlyerManager : public SingletonComponent<AppsFlyerManager> {};
class FirebaseManager : public SingletonComponent<FirebaseManager> {};
class DeltaDNAManager : public SingletonComponent<DeltaDNAManager> {
 public:
  engine::Routine InitDeltaDNA() { co_return; }
};
}
