#pragma once
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "base/log.hpp"

namespace base {
// Keeps a subscription alive; drop it, or let its owner end, and the handler is never called again.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::shared_ptr<void> hold) : hold(std::move(hold)) {}
  void Drop() { hold.reset(); }
  explicit operator bool() const { return hold != nullptr; }

 private:
  std::shared_ptr<void> hold;
};

// Subscribers are called in the order they came, each apart: an error is logged and the next one still hears.
template <class... Args>
class Event {
 public:
  using Handler = std::function<void(Args...)>;

  [[nodiscard]] Subscription Subscribe(Handler handler) {
    auto entry = std::make_shared<Handler>(std::move(handler));
    handlers.push_back(entry);
    return Subscription(std::move(entry));
  }
  // Those who subscribe meanwhile hear the next one; those dropped meanwhile hear nothing more.
  void Raise(Args... args) {
    if (handlers.empty()) return;
    std::erase_if(handlers, [](auto& handler) { return handler.expired(); });
    for (auto& weak : std::vector(handlers))
      if (auto handler = weak.lock()) Guarded("event handler", [&] { (*handler)(args...); });
  }

 private:
  std::vector<std::weak_ptr<Handler>> handlers;
};
}
