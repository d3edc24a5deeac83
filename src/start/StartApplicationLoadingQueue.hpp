#pragma once
#include "ads/AdManager.hpp"
#include "app/loading/LoadSequence.hpp"

namespace cribbage {
// The start of the application: thirty steps, each of which makes services that later ones rely on.
class StartApplicationLoadingQueue : public ILoadingQueueContainer {
 public:
  LoadSequence GetLoadingQueue() override;
};

class LoadingServiceFactory : public ILoadingStepFactory {
 public:
  std::unique_ptr<ILoadingStep> TryCreateLoadingStep(const StepInfo& info) override;
};

// Logs the failure and tells the player, who would otherwise watch an endless bar.
class LoadSequenceErrorHandler : public IErrorHandler {
 public:
  void SendError(std::exception_ptr error) override;
};
}
