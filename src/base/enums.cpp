#include "base/enums.hpp"

#include <fmt/format.h>

#include <charconv>
#include <stdexcept>

namespace base {
static std::string_view TrimmedWord(std::string_view text) {
  const auto first = text.find_first_not_of(" \t\n");
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(" \t\n") - first + 1);
}

EnumNames::EnumNames(const char* list) {
  int next = 0;
  for (std::string_view rest = list; !rest.empty();) {
    const auto comma = rest.find(',');
    const auto member = TrimmedWord(rest.substr(0, comma));
    rest = comma == rest.npos ? std::string_view{} : rest.substr(comma + 1);
    if (member.empty()) continue;
    const auto equals = member.find('=');
    if (equals != member.npos) {
      const auto value = TrimmedWord(member.substr(equals + 1));
      if (std::from_chars(value.data(), value.data() + value.size(), next).ec != std::errc{})
        throw std::logic_error(fmt::format("enumeration member '{}' needs a plain number", member));
    }
    members.emplace_back(TrimmedWord(member.substr(0, equals)), next++);
  }
}

std::string_view EnumNames::Name(int value) const {
  const auto at = static_cast<size_t>(value);
  if (at < members.size() && members[at].second == value) return members[at].first;
  for (auto& [name, number] : members)
    if (number == value) return name;
  return {};
}

const int* EnumNames::Value(std::string_view name) const {
  for (auto& member : members)
    if (member.first == name) return &member.second;
  return nullptr;
}

void UnknownName(std::string_view type, std::string_view name) {
  throw std::invalid_argument(fmt::format("no member '{}' in {}", name, type));
}
}
