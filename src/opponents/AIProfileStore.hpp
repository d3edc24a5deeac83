#pragma once
#include <filesystem>

#include "core/ai/AIProfileDataContainer.hpp"

namespace cribbage {
// The profiles of this device: copied from the game once, then read at every start.
class AIProfileStore {
 public:
  static constexpr const char *DDAIFolderPath = "DDAI", *PrepareDDAIDataKey = "DDAIDataKey";
  static void LoadStatic(const std::vector<std::string>& files);  // a fault is logged; what was read before it stays
  static const AIProfileDataContainer& Loaded() { return staticInstance; }

  // Reads every profile of a folder and its map. Throws at the first faulty file.
  static void Read(const std::filesystem::path& folder, AIProfileDataContainer& profiles);

 private:
  static void PrepareData(const std::vector<std::string>& files, const std::filesystem::path& folder);
  static inline AIProfileDataContainer staticInstance;
};
}
