#pragma once
#include "engine/component.hpp"

namespace cribbage {
// A plain service that wants to run in every frame; it may end at any time.
class IUpdatableService {
 public:
  virtual ~IUpdatableService();
  virtual void Update() = 0;
};

// The pump: runs the services in the order they came, and tells the bus when the application goes to the
// background or returns. A service that throws keeps the later ones from this frame.
class ComponentManager : public engine::Component {
 public:
  void Initialize();
  static bool TryAddServiceToList(IUpdatableService& service);  // false when it is listed already

 private:
  void Frame() override;
  void Paused(bool background) override;
};
}
