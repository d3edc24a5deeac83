#include "app/ComponentManager.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "engine/world.hpp"

namespace cribbage {
static std::vector<IUpdatableService*>& UpdatableServices() {
  static auto& services = *new std::vector<IUpdatableService*>;
  return services;
}
IUpdatableService::~IUpdatableService() { std::erase(UpdatableServices(), this); }

void ComponentManager::Initialize() {
  UpdatableServices().clear();
  engine::TheWorld().Keep(Owner());
}
bool ComponentManager::TryAddServiceToList(IUpdatableService& service) {
  auto& services = UpdatableServices();
  if (std::find(services.begin(), services.end(), &service) != services.end()) return false;
  services.push_back(&service);
  return true;
}

void ComponentManager::Frame() {
  auto& services = UpdatableServices();
  for (size_t i = 0; i < services.size(); ++i) services[i]->Update();
}
void ComponentManager::Paused(bool background) {
  NotificationManager::PostNotification(this, Notifications::ApplicationPauseState, background);
}
}
