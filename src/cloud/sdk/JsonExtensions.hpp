#pragma once
#include <stdexcept>

#include "base/archive.hpp"

namespace cribbage {
struct JsonError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// JSON as the cloud service speaks it: enumerations by name, without nulls and default values.
struct JsonExtensions {
  template <class T>
  static std::string ToJson(const T& value) {
    return ToText(value, NamedForm);
  }
  template <class T>
  static std::string ToJsonPretty(const T& value) {
    return ToText(value, JsonForm{.names = true, .brief = true, .indent = true});
  }
  template <class T>
  static T FromValue(const Json& json) {  // throws for a member of a wrong type
    T value{};
    const auto problems = base::FromJson(json, value, NamedForm);
    if (!problems.empty()) throw JsonError(fmt::format("{}", fmt::join(problems, "; ")));
    return value;
  }
  template <class T>
  static T FromJson(std::string_view text) {
    if (const auto json = ParseJson(text)) return FromValue<T>(*json);
    throw JsonError("this is no JSON");
  }
};
}
