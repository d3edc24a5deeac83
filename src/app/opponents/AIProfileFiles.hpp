#pragma once
#include <filesystem>

#include "core/ai/AIProfileDataContainer.hpp"

namespace cribbage {
// Reads every profile of a folder and its map. Throws at the first faulty file; what was read before stays.
void ReadAIProfiles(const std::filesystem::path& folder, AIProfileDataContainer& profiles);
}
