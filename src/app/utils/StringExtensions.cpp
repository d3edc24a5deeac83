#include "app/utils/StringExtensions.hpp"

#include <algorithm>
#include <stdexcept>

namespace cribbage {
static char LowerAscii(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

std::string StringExtensions::ToCamelCase(std::string text) {
  text.at(0) = LowerAscii(text.at(0));
  std::erase(text, '_');
  return text;
}

std::string StringExtensions::FormatString(std::string pattern, const std::map<std::string, std::string>& values) {
  constexpr size_t none = std::string::npos;
  size_t open = none, close = none;
  // A doubled brace forgets the one before it, and so stays in the text.
  for (size_t i = 0; i < pattern.size(); ++i) {
    if (pattern[i] == '{') open = open == none ? i : none;
    if (pattern[i] == '}') close = close == none ? i : none;
    if (open == none || close == none) continue;
    if (close < open) throw std::invalid_argument("a closing brace without an opening one in '" + pattern + "'");
    const std::string& value = values.at(pattern.substr(open + 1, close - open - 1));
    pattern.replace(open, close - open + 1, value);
    i = open + value.size() - 1;
    open = close = none;
  }
  return pattern;
}

std::string AssetBundleExtensions::FindAssetPath(std::span<const std::string> bundlePaths, std::string_view name) {
  if (name.empty()) return {};
  for (auto& path : bundlePaths) {
    const auto same = [](char a, char b) { return LowerAscii(a) == LowerAscii(b); };
    if (std::search(path.begin(), path.end(), name.begin(), name.end(), same) != path.end()) return path;
  }
  return {};
}
}
