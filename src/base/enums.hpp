#pragma once
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/namespace.hpp"

namespace base {
// The members of an enumeration by name and value, read once from its own text.
class EnumNames {
 public:
  using Member = std::pair<std::string, int>;
  explicit EnumNames(const char* list);
  std::string_view Name(int value) const;         // empty for an unknown value
  const int* Value(std::string_view name) const;  // null for an unknown name
  std::span<const Member> Members() const { return members; }

 private:
  std::vector<Member> members;
};

[[noreturn]] void UnknownName(std::string_view type, std::string_view name);

// ENUMERATION(Suit, None, Clubs = 1, Diamonds): an enumeration whose names can be read and written.
#define ENUMERATION(E, ...)                           \
  enum class E : int { __VA_ARGS__ };                 \
  inline const base::EnumNames& NamesOf(E) {          \
    static const base::EnumNames names(#__VA_ARGS__); \
    return names;                                     \
  }

template <class E>
concept Named = requires(E e) { NamesOf(e); };

template <Named E>
std::string_view Name(E value) {
  return NamesOf(value).Name(static_cast<int>(value));
}

template <Named E>
bool IsMember(E value) {
  return !Name(value).empty();
}

template <Named E>
bool TryParse(std::string_view name, E defaultValue, E& parsedValue) {
  const int* found = NamesOf(defaultValue).Value(name);
  parsedValue = found ? static_cast<E>(*found) : defaultValue;
  return found != nullptr;
}

template <Named E>
E Parse(std::string_view name) {
  E value{};
  if (!TryParse(name, E{}, value)) UnknownName(__PRETTY_FUNCTION__, name);
  return value;
}
}
