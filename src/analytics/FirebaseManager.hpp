#pragma once
#include "app/Singletons.hpp"
#include "services/analytics/firebase.hpp"

namespace cribbage {
// Holds events until the device was checked, and drops them when it can't send any.
class FirebaseManager : public SingletonComponent<FirebaseManager> {
 public:
  using Parameters = std::vector<services::FirebaseParameter>;
  void LogEvent(const std::string& eventName, const Parameters& parameters = {});

 private:
  void FirstFrame() override;
  engine::Routine Start();
  bool _initialized = false, _disabled = false;
  std::vector<std::pair<std::string, Parameters>> held;
};
}
