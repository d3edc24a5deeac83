#pragma once
#include "engine/living.hpp"

namespace engine {
// Runs `run` while its owner is there: OnlyWhile(*this, [this](bool watched) { .. }).
template <class T, class F>
auto OnlyWhile(T& owner, F run) {
  return [owner = Ref<T>(owner), run = std::move(run)](auto&&... values) {
    if (owner) run(std::forward<decltype(values)>(values)...);
  };
}
}
