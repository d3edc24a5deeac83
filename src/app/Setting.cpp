#include "app/Setting.hpp"

#include "engine/preferences.hpp"

namespace cribbage {
using engine::Preferences;

template <>
int Setting<int>::Get() const {
  return Preferences::Int(key);
}
template <>
void Setting<int>::Set(const int& value) const {
  Preferences::Set(key, value);
}
template <>
bool Setting<bool>::Get() const {
  return Preferences::Int(key) == 1;
}
template <>
void Setting<bool>::Set(const bool& value) const {
  Preferences::Set(key, value ? 1 : 0);
}
template <>
OptionalText Setting<OptionalText>::Get() const {
  return Preferences::Has(key) ? OptionalText(Preferences::Text(key)) : std::nullopt;
}
template <>
void Setting<OptionalText>::Set(const OptionalText& value) const {
  if (value)
    Preferences::Set(key, *value);
  else
    Preferences::Delete(key);
}
}
