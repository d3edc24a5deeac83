#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "base/archive.hpp"

namespace cribbage {
// DeltaDNA takes only events of its own schema.
struct DeltaDNAEvent {
  std::string Name;
  Json Parameters;
};

// Makes them from the game's events: the first transformer that supports a name decides.
class DeltaDNAEventFactory {
 public:
  DeltaDNAEventFactory();
  std::optional<DeltaDNAEvent> CreateEvent(const std::string& genericName, const Json& genericParameters) const;

 private:
  // Null parameters mean that the event is not sent.
  using Transform = std::function<DeltaDNAEvent(const std::string& name, const Json& parameters)>;
  struct Transformer {
    std::vector<std::string_view> SupportedInputEvents;  // "*Popup": all that end so
    Transform transform;
    bool SupportsName(std::string_view name) const;
  };
  std::vector<Transformer> _transformersRegistry;
};
}
