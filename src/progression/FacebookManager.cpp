/*
 * Passes app events to the Facebook events service and holds them in a list until it is
 * initialised.
 */
#include "progression/FacebookManager.hpp"

#include "services/analytics/facebook_events.hpp"

namespace cribbage {
using services::TheFacebookEvents;

struct HeldAppEvent {
  std::string eventName;
  std::optional<float> valueToSum;
  Json parameters;
};
static std::vector<HeldAppEvent>& HeldAppEvents() {
  // Never deleted, so it remains usable while other statics are destroyed at exit.
  static auto& held = *new std::vector<HeldAppEvent>;
  return held;
}
static engine::Routine SendHeldAppEvents() {
  co_await engine::Until([] { return TheFacebookEvents().IsInitialized(); });
  // The list is emptied before sending, and a failing event doesn't stop those after it.
  for (auto& event : std::exchange(HeldAppEvents(), {}))
    Guarded("an app event",
            [&] { TheFacebookEvents().LogAppEvent(event.eventName, event.valueToSum, event.parameters); });
}
void FacebookManager::LogAppEvent(const std::string& eventName, std::optional<float> valueToSum,
                                  const Json& parameters) {
  // While events are held, a new one queues behind them even if the service is ready, which keeps
  // their order.
  if (HeldAppEvents().empty() && TheFacebookEvents().IsInitialized())
    return TheFacebookEvents().LogAppEvent(eventName, valueToSum, parameters);
  HeldAppEvents().push_back({eventName, valueToSum, parameters});
  // The first held event starts the routine; later ones are sent by it too.
  if (HeldAppEvents().size() == 1) engine::SharedHost().StartRoutine(SendHeldAppEvents());
}
}
