#include "app/Setting.hpp"

#include "engine/preferences.hpp"

namespace cribbage {
using engine::Preferences;

template <>
int Setting<int>::Get() const {
  return Preferences::Int(Key());
}
template <>
void Setting<int>::Set(const int& value) const {
  Preferences::Set(Key(), value);
}
template <>
bool Setting<bool>::Get() const {
  return Preferences::Int(Key()) == 1;
}
template <>
void Setting<bool>::Set(const bool& value) const {
  Preferences::Set(Key(), value ? 1 : 0);
}
template <>
OptionalText Setting<OptionalText>::Get() const {
  return Preferences::Has(Key()) ? OptionalText(Preferences::Text(Key())) : std::nullopt;
}
template <>
void Setting<OptionalText>::Set(const OptionalText& value) const {
  if (value)
    Preferences::Set(Key(), *value);
  else
    Preferences::Delete(Key());
}
}
