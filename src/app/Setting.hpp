#pragma once
#include <optional>
#include <string>

#include "app/PlayerData.hpp"

namespace cribbage {
using OptionalText = std::optional<std::string>;

constexpr bool kOfPlayer = true;

// A preference under a fixed key: a whole number, yes or no (kept as 1 and 0), or a text that may be absent. It belongs
// to the device, or to the player who is logged in: Setting<int> games{"games", kOfPlayer}.
template <class T>
struct Setting {
  const char* key;
  bool isOfPlayer = false;
  std::string Key() const { return isOfPlayer ? PlayerData::KeyOf(key) : key; }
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
