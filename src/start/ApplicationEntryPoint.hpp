#pragma once
#include "app/loading/LoadingService.hpp"
#include "engine/component.hpp"

namespace cribbage {
// Stands in the first scene and starts everything else.
class ApplicationEntryPoint : public engine::Component {
 public:
  static inline std::function<std::unique_ptr<ILoadingStepFactory>()> makeFactory;  // for tools that watch the steps

 private:
  void Created() override;
  void Destroyed() override;
  std::unique_ptr<LoadingService> loadingService;
};
}
