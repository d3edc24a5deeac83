#include "start/ApplicationEntryPoint.hpp"

#include "engine/template.hpp"
#include "start/AppGameServices.hpp"
#include "start/StartApplicationLoadingQueue.hpp"

namespace cribbage {
REGISTER(ApplicationEntryPoint)

void ApplicationEntryPoint::Created() {
  AppGameServices::Install();
  loadingService =
      std::make_unique<LoadingService>(makeFactory ? makeFactory() : std::make_unique<LoadingServiceFactory>());
  StartApplicationLoadingQueue queue;
  loadingService->PlayLoadingSequence(queue);
}
void ApplicationEntryPoint::Destroyed() {
  if (loadingService && loadingService->HasCommands()) loadingService->CancelLoadOperation();
}
}
