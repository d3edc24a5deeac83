#pragma once
#include <span>
#include <string_view>
#include <variant>

#include "core/rules/PlayingCard.hpp"

namespace cribbage {
using CardList = SmallList<const PlayingCard*>;
using CardSpan = std::span<const PlayingCard* const>;

// The facts of the move that a data-driven player weighs, by the names that profiles use.
class MoveContext {
 public:
  using Value = std::variant<int, const PlayingCard*, CardList>;

  void Clear() { values.clear(); }
  void Set(std::string_view key, Value value) { At(key) = std::move(value); }  // a key lives longer than the context
  CardList& List(std::string_view key);                                        // empty when it was absent
  // False and T's default when the key is absent; an error when its value can't be had as a T.
  template <class T>
  bool TryGetAs(std::string_view key, T& value) const {
    value = {};
    const Value* found = Find(key);
    if (!found) return false;
    std::visit(
        [&](auto& stored) {
          if constexpr (std::is_convertible_v<decltype(stored), T>)
            value = static_cast<T>(stored);
          else
            RefuseAs(typeid(T), key, *found);
        },
        *found);
    return true;
  }

 private:
  Value& At(std::string_view key);
  const Value* Find(std::string_view key) const;
  [[noreturn]] static void RefuseAs(const std::type_info& type, std::string_view key, const Value& value);
  SmallList<std::pair<std::string_view, Value>> values;
};
}
