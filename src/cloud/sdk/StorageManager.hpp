#pragma once
#include <filesystem>

#include "base/archive.hpp"

namespace cribbage::ZentoCloudSDK {
// JSON files in folders below the player's data folder, named by the time they are written. Paths that are absolute
// already stand for themselves.
struct StorageManager {
  using Path = std::filesystem::path;
  static Path ResolvePath(const Path& relativePath);
  template <class T>
  static bool WriteJson(const Path& file, const T& value) {
    return WriteNew(file, ToText(value));
  }
  template <class T>
  static std::optional<Path> WriteJsonToTimeStampFile(const Path& folder, const T& value) {
    const auto file = GetTimeStampFileName(folder, ".json");
    return WriteJson(file, value) ? std::optional(file) : std::nullopt;
  }
  static Path GetTimeStampFileName(const Path& folder, const std::string& extension);
  static std::vector<Path> ListFiles(const Path& folder);  // the oldest first
  template <class T>
  static std::optional<T> ReadJson(const Path& folder, const Path& file) {
    const auto json = Read(ResolvePath(folder) / file);
    T value{};
    if (!json || !FromJson(*json, value).empty()) return {};
    return value;
  }
  static void DeleteFile(const Path& folder, const Path& file);

 private:
  static bool WriteNew(const Path& file, const std::string& text);  // false, and logged, when there is one already
  static std::optional<Json> Read(const Path& file);
};
}
