#include "core/rules/GameServices.hpp"

namespace cribbage {
static GameServices headlessServices;
static thread_local GameServices* servicesInUse = &headlessServices;

GameServices& Services() { return *servicesInUse; }
GameServices* SetServices(GameServices* services) {
  return std::exchange(servicesInUse, services ? services : &headlessServices);
}

int& GameServices::TutorialOpponentStep() {
  static thread_local int step = 0;
  return step;
}
}
