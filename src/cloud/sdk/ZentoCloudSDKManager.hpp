#pragma once
#include "app/Singletons.hpp"

namespace cribbage {
// The maker's own cloud service.
// FIXME: never logged in; the variables have their defaults.
class ZentoCloudSDKManager : public SingleToneClass<ZentoCloudSDKManager> {
 public:
  bool IsLoggedIn() const { return false; }
  bool RemoteVariablesFetchedAtLeastOnce() const { return false; }
  engine::Task<> Login() { return engine::Finished(); }
};
}
