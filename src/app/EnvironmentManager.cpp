#include "app/EnvironmentManager.hpp"

#include "app/AppController.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
static constexpr auto kEnvironment = "BackendEnvironment";
BackendEnvironment EnvironmentManager::GetBackendEnvironment() {
  const auto standard = AppController::IsDebug() ? BackendEnvironment::Dev : BackendEnvironment::Live;
  return BackendEnvironment(engine::Preferences::Int(kEnvironment, int(standard)));
}
void EnvironmentManager::SetBackendEnvironment(BackendEnvironment environment) {
  engine::Preferences::Set(kEnvironment, int(environment));
  engine::Preferences::Save();
}
}
