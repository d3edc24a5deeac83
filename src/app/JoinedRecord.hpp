#pragma once
#include "engine/preferences.hpp"

namespace cribbage {
// A player can have played in two places before it is known that he is the same. Such a record then holds what counts
// from both, such as what the back end doesn't know yet; of all others only his own stay:
//   static const JoinedRecord joined{earned.key};
struct JoinedRecord {
  using Value = engine::Preferences::Value;
  using Join = Value (*)(const Value& own, const Value& other);
  JoinedRecord(const char* name, Join join = Sum);

  static Value Sum(const Value& own, const Value& other);
  static Value Highest(const Value& own, const Value& other);
  static void Add(const std::string& key, const Value& other);  // to what is kept there; nothing for other records
};
}
