/*
 * Stores JSON in files that are written once and not overwritten, each named by its time.
 * GetTimeStampFileName finds a free name, WriteNew fills it, and ListFiles returns the files for
 * reading and deletion.
 */
#include "cloud/sdk/StorageManager.hpp"

#include "base/log.hpp"
#include "engine/files.hpp"
#include "engine/time.hpp"

namespace cribbage::ZentoCloudSDK {
using Path = StorageManager::Path;

// An absolute right-hand side replaces the left one under operator/, so paths from ListFiles can
// be passed back in.
Path StorageManager::ResolvePath(const Path& relativePath) { return engine::DataFolder() / relativePath; }

bool StorageManager::WriteNew(const Path& file, const std::string& text) {
  return Guarded("writing a JSON file", [&] {
    if (!std::filesystem::exists(file.parent_path())) {
      LogInfo("Creating path: {}", file.parent_path().string());
      std::filesystem::create_directories(file.parent_path());
    }
    // Refuses to overwrite: the exception leaves the lambda before anything is written.
    if (std::filesystem::exists(file)) {
      LogError("Filename exists at path: {}; this should not happen", file.string());
      throw std::runtime_error("there is such a file already");
    }
    engine::WriteFile(file, text);
  });
}

Path StorageManager::GetTimeStampFileName(const Path& folder, const std::string& extension) {
  // The first 19 characters end at the seconds. Colons aren't allowed in Windows file names, so
  // 07:08:09 becomes 07-08-09.
  auto stamp = engine::ToIso(engine::TheClock().UtcNow()).substr(0, 19);
  std::replace(stamp.begin(), stamp.end(), ':', '-');
  // Files of the same second are told apart by a counter: -0000, then -0001. The four digits keep
  // them in order when sorted as text.
  for (int n = 0;; ++n)
    if (auto file = ResolvePath(folder) / fmt::format("{}-{:04}{}", stamp, n, extension);
        !std::filesystem::exists(file))
      return file;
}

std::vector<Path> StorageManager::ListFiles(const Path& folder) {
  std::vector<Path> files;
  // With an error code a missing folder gives an empty list instead of an exception.
  std::error_code missing;
  for (auto& entry : std::filesystem::directory_iterator(ResolvePath(folder), missing))
    if (entry.is_regular_file()) files.push_back(entry.path());
  std::sort(files.begin(), files.end());
  return files;
}

std::optional<Json> StorageManager::Read(const Path& file) {
  const auto text = engine::ReadFile(file);
  auto json = text ? ParseJson(*text) : std::nullopt;
  if (!json) LogError("{} can't be read", file.string());
  return json;
}
void StorageManager::DeleteFile(const Path& folder, const Path& file) {
  std::filesystem::remove(ResolvePath(folder) / file);
}
}
