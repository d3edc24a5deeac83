#include "engine/fields.hpp"

#include "engine/lines.hpp"
#include "engine/template.hpp"
#include "engine/theme.hpp"

namespace engine {
std::string Read(const std::string& text, float& x) {
  char* end = nullptr;
  const float number = std::strtof(text.c_str(), &end);
  if (end != text.c_str() && !*end && std::isfinite(number)) {
    x = number;
    return {};
  }
  const bool minus = text.starts_with('-');
  const auto& numbers = TheTheme().numbers;
  if (auto named = numbers.find(text.substr(minus)); named != numbers.end()) {
    x = minus ? -named->second : named->second;
    return {};
  }
  std::vector<std::string> known;
  for (auto& [name, value] : numbers) known.push_back(name);
  return fmt::format("'{}' is no number{}", text, Suggest(text, known));
}

template <class T>
static std::string ReadFloatAs(const std::string& text, T& x) {
  float number = 0;
  auto wrong = Read(text, number);
  if (wrong.empty()) x = T(number);
  return wrong;
}
std::string Read(const std::string& text, double& x) { return ReadFloatAs(text, x); }
std::string Read(const std::string& text, int& x) {
  float number = 0;
  auto wrong = Read(text, number);
  if (wrong.empty() && (number != std::floor(number) || std::abs(number) > 1e9f))
    return fmt::format("'{}' is no whole number", text);
  if (wrong.empty()) x = int(number);
  return wrong;
}
std::string Read(const std::string& text, bool& x) {
  if (text != "yes" && text != "no") return fmt::format("'{}' is neither yes nor no", text);
  x = text == "yes";
  return {};
}
std::string Read(const std::string& text, std::string& x) {
  x = text;
  return {};
}
std::string Read(const std::string& text, View& x) {
  x.name = text;
  return text.empty() || HasView(text) ? "" : fmt::format("no view '{}'{}", text, Suggest(text, ViewNames()));
}

// TopLeft may be written top-left.
static std::string WithoutMarks(std::string_view name) {
  std::string plain;
  for (char c : name)
    if (c != '-' && c != '_') plain += char(std::tolower(uint8_t(c)));
  return plain;
}
std::string ReadName(const std::string& text, const EnumNames& names, int& x) {
  std::vector<std::string> known;
  for (auto& [name, value] : names.Members()) {
    if (name == text || WithoutMarks(name) == WithoutMarks(text)) {
      x = value;
      return {};
    }
    known.push_back(name);
  }
  return fmt::format("'{}' is no choice here{}", text, Suggest(text, known));
}

static std::string Trimmed(std::string_view text) {
  const auto from = text.find_first_not_of(" \n"), to = text.find_last_not_of(" \n");
  return from == text.npos ? std::string() : std::string(text.substr(from, to - from + 1));
}
std::vector<std::string> SplitList(const std::string& text) {
  std::vector<std::string> parts;
  for (size_t at = 0; at <= text.size() && !text.empty();) {
    const auto comma = std::min(text.find(',', at), text.size());
    parts.push_back(Trimmed(std::string_view(text).substr(at, comma - at)));
    at = comma + 1;
  }
  return parts;
}

std::vector<std::string> FieldNames(const char* list) {
  auto names = SplitList(list);
  for (auto& name : names) {
    name.erase(0, name.find_last_of(" :&({") + 1);
    name.erase(name.find_last_not_of(")} ") + 1);
    if (name.starts_with("m_")) name.erase(0, 2);
    name.erase(0, name.find_first_not_of('_'));
  }
  return names;
}

Field* FieldList::Find(std::string_view name, Field::Kind kind) {
  for (size_t i = all.size(); i-- > 0;)
    if (all[i].kind == kind && all[i].name == name) return &all[i];
  return nullptr;
}
}
