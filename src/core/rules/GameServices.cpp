#include "core/rules/GameServices.hpp"

namespace cribbage {
static GameServices headlessServices;
static thread_local GameServices* servicesInUse = &headlessServices;

GameServices& Services() { return *servicesInUse; }
GameServices* SetServices(GameServices* services) {
  return std::exchange(servicesInUse, services ? services : &headlessServices);
}
}
