#pragma once
#include <optional>
#include <string>

namespace cribbage {
using OptionalText = std::optional<std::string>;

// A preference under a fixed key: a whole number, yes or no (kept as 1 and 0), or a text that may be absent.
template <class T>
struct Setting {
  const char* key;
  T Get() const;
  void Set(const T& value) const;
};
template <>
int Setting<int>::Get() const;
template <>
void Setting<int>::Set(const int& value) const;
template <>
bool Setting<bool>::Get() const;
template <>
void Setting<bool>::Set(const bool& value) const;
template <>
OptionalText Setting<OptionalText>::Get() const;
template <>
void Setting<OptionalText>::Set(const OptionalText& value) const;
}
