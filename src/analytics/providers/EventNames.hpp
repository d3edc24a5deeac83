#pragma once
#include <optional>
#include <unordered_map>
#include <vector>

#include "base/archive.hpp"

namespace cribbage {
// Which events of the game one service gets, and under which names.
class EventNames {
 public:
  static const EventNames& AppsFlyer();
  static const EventNames& Corvane();
  static const EventNames& PlayFab();
  static const EventNames& Firebase();
  std::optional<std::string> NameFor(const std::string& eventName) const;  // none: it is not sent

  static Json WithoutPerson(std::string_view eventName, Json parameters);  // for what is logged

 private:
  using Column = const char* (*)(size_t row);
  EventNames(int column, std::vector<std::string_view> prefixes);
  std::unordered_map<std::string_view, std::string_view> names;
  std::vector<std::string_view> prefixes;  // these keep their names
};
}
