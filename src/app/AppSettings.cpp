#include "app/AppSettings.hpp"

#include "app/assets/GameAssetData.hpp"

namespace cribbage {
static Json& AllSettings() {
  static Json settings = GameAssetDataHolder::ReadConfiguration("settings");
  return settings;
}
const Json& AppSettings::Get(std::string_view name) {
  static const Json none;
  const auto found = AllSettings().find(name);
  return found == AllSettings().end() ? none : *found;
}
std::string AppSettings::Text(std::string_view name) {
  const Json& value = Get(name);
  return value.is_string() ? value.get<std::string>() : std::string();
}
void AppSettings::Set(std::string_view name, Json value) { AllSettings()[std::string(name)] = std::move(value); }
}
