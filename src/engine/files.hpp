#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "base/namespace.hpp"

namespace engine {
// Where this player's data lives: --data, else the user's own folder; tests use one of their own.
const std::filesystem::path& DataFolder();
void SetDataFolder(const std::filesystem::path& folder);
std::filesystem::path AssetPath(std::string_view name);  // of a file shipped with the game, or made while building it

std::optional<std::string> ReadFile(const std::filesystem::path& file);
// Written beside and renamed, so that there is always a whole file; throws when that fails.
void WriteFile(const std::filesystem::path& file, std::string_view bytes);
}
