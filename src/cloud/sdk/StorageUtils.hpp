#pragma once
#include "engine/task.hpp"

namespace cribbage {
// Text files below the player's data folder. Files are replaced as a whole.
struct StorageUtils {
  static engine::Task<> SaveToPersistentData(std::string path, std::string text);
  // Nothing without a file. Seeding copies one of the same path from the package first.
  static engine::Task<std::optional<std::string>> ReadTextFromPersistentData(std::string path,
                                                                             bool trySeedingFromStreamingAssets);
  static engine::Task<> CopyStreamingAssetToPersistentData(std::string source, std::string destination);
};
}
