#include "app/JoinedRecord.hpp"

#include "base/archive.hpp"

namespace cribbage {
using engine::Preferences;
using Value = JoinedRecord::Value;
static std::map<std::string, JoinedRecord::Join>& All() {
  static auto& all = *new std::map<std::string, JoinedRecord::Join>;
  return all;
}
JoinedRecord::JoinedRecord(const char* name, Join join) { All()[name] = join; }

template <class F>
static Json Joined(Json own, const Json& other, F numbers) {
  if (own.is_null()) return other;
  if (own.is_number_integer() && other.is_number_integer()) return numbers(own.get<int64_t>(), other.get<int64_t>());
  if (own.is_array() && other.is_array()) own.insert(own.end(), other.begin(), other.end());
  if (own.is_object() && other.is_object())
    for (auto& [name, value] : other.items()) own[name] = Joined(own[name], value, numbers);
  return own;
}
template <class F>
static Value Joined(const Value& own, const Value& other, F numbers) {
  const auto* text = std::get_if<std::string>(&own);
  if (!text) return numbers(std::get<int64_t>(own), std::get<int64_t>(other));
  return Joined(ParseJson(*text).value_or(Json()), ParseJson(std::get<std::string>(other)).value_or(Json()), numbers)
      .dump();
}
Value JoinedRecord::Sum(const Value& own, const Value& other) { return Joined(own, other, std::plus<int64_t>()); }
Value JoinedRecord::Highest(const Value& own, const Value& other) {
  return Joined(own, other, [](int64_t a, int64_t b) { return std::max(a, b); });
}

void JoinedRecord::Add(const std::string& key, const Value& other) {
  const auto found = All().find(key.substr(0, key.rfind('@')));
  if (found == All().end()) return;
  const auto own = Preferences::All().find(key);
  Preferences::Set(key, own == Preferences::All().end() ? other : found->second(own->second, other));
}
}
