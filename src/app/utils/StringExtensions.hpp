#pragma once
#include <map>
#include <span>
#include <string>
#include <string_view>

namespace cribbage {
struct StringExtensions {
  static std::string ToCamelCase(std::string text);  // Spin_Result gives spinResult
  // Puts values in place of {names}; a name without a value throws.
  static std::string FormatString(std::string pattern, const std::map<std::string, std::string>& values);
};

struct AssetBundleExtensions {
  // The first path that holds the name, whatever its case; empty when there is none.
  static std::string FindAssetPath(std::span<const std::string> bundlePaths, std::string_view name);
  static bool HasAsset(std::span<const std::string> bundlePaths, std::string_view name) {
    return !FindAssetPath(bundlePaths, name).empty();
  }
};
}
