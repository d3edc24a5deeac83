#include "cloud/variables/ABTestConfig.hpp"

#include <charconv>

#include "app/logs/EventLogs.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
static constexpr auto saveVariablesDataKey = "saveVariablesDataKey";
using Values = ABTestConfig::Values;

Values KnownValues::All() {
  Values known;
  const auto text = engine::Preferences::Text(saveVariablesDataKey);
  if (text.empty()) return known;
  for (auto& problem : FromText(text, known)) LogUtils::Log("LocalLoad Exception " + problem, "red");
  return known;
}
static bool AddTo(Values& known, const std::string& variable, const std::string& value) {
  auto& values = known[variable];
  if (std::ranges::find(values, value) != values.end()) return false;
  values.push_back(value);
  return true;
}
static void Keep(const Values& known) { engine::Preferences::Set(saveVariablesDataKey, ToText(known)); }

void KnownValues::Add(const std::string& variable, const std::string& value) {
  auto known = All();
  if (AddTo(known, variable, value)) Keep(known);
}
void KnownValues::Merge(const Values& more) {
  auto known = All();
  for (auto& [variable, values] : more)
    for (auto& value : values) AddTo(known, variable, value);
  LogUtils::Log(ToText(known, IndentedForm), "red");
  Keep(known);
}

template <class T>
static bool Reads(const std::string& text) {
  T number{};
  const char* end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && rest == end;
}
static bool IsTruth(std::string text) {
  std::ranges::transform(text, text.begin(), [](char c) { return char(std::tolower(c)); });
  return text == "true" || text == "false";
}

bool CanParseValue(AbTestVariableType type, const std::string& text) {
  switch (type) {
    case AbTestVariableType::Int: return Reads<int>(text);
    case AbTestVariableType::Float: return Reads<float>(text);
    case AbTestVariableType::String: return true;
    case AbTestVariableType::Bool: return false;
  }
  return false;
}
AbTestVariableType TypeOfValue(const std::string& text) {
  for (auto type : {AbTestVariableType::Int, AbTestVariableType::Float})
    if (CanParseValue(type, text)) return type;
  return IsTruth(text) ? AbTestVariableType::Bool : AbTestVariableType::String;
}
}
