#pragma once
#include "app/loading/LoadSequence.hpp"

namespace cribbage {
// Plays a plan: steps that stand together as parallel start together and are awaited as a whole. The first
// failure ends it.
class LoadingService {
 public:
  explicit LoadingService(std::unique_ptr<ILoadingStepFactory> factory) : loadingStepFactory(std::move(factory)) {}
  void PlayLoadingSequence(ILoadingQueueContainer& container);
  void CancelLoadOperation() { *cancellation.requested = true; }
  bool HasCommands() const { return commands != nullptr; }

  using Command = std::vector<std::unique_ptr<ILoadingStep>>;
  using Commands = std::vector<Command>;
  static Commands ProcessLoadingStepToCommand(std::vector<std::unique_ptr<ILoadingStep>> steps);

 private:
  // Tasks keep what they run on: the service may end with its scene while a step still waits.
  static engine::Task<> Play(std::shared_ptr<Commands> commands, CancellationToken token,
                             std::shared_ptr<IErrorHandler> errorHandler);

  std::unique_ptr<ILoadingStepFactory> loadingStepFactory;
  std::shared_ptr<Commands> commands;
  CancellationToken cancellation;
};
}
