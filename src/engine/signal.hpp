#pragma once
#include <functional>
#include <vector>

#include "base/log.hpp"
#include "engine/living.hpp"

namespace engine {
// What a widget tells others. `button.clicked = [this] {..}` for the screen that holds it;
// `button.clicked.Add(*this, [this] {..})` for anybody else, which ends with that owner.
template <class... A>
class Signal {
 public:
  using Handler = std::function<void(A...)>;
  Signal& operator=(Handler handler) {
    own = std::move(handler);
    return *this;
  }
  void Add(const Living& owner, Handler handler) {
    std::erase_if(others, [](auto& other) { return !other.owner; });  // class-wide signals outlive every scene
    others.push_back({const_cast<Living*>(&owner), std::move(handler)});
  }
  void Remove(const Living& owner) {
    std::erase_if(others, [&](auto& other) { return other.owner.Get() == &owner; });
  }
  void Clear() { own = {}, others.clear(); }
  explicit operator bool() const { return own || !others.empty(); }

  // Handlers may destroy the widget, so all of this works on copies.
  void operator()(A... arguments) const {
    const auto call = [&](const Handler& handler) { Guarded("handler", [&] { handler(arguments...); }); };
    const auto copies = others;
    if (const Handler first = own) call(first);
    for (auto& other : copies)
      if (other.owner) call(other.handler);
  }

 private:
  struct Other {
    Ref<Living> owner;
    Handler handler;
  };
  Handler own;
  std::vector<Other> others;
};
}
