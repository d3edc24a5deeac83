#include "app/opponents/AIProfileFiles.hpp"

#include "base/log.hpp"
#include "engine/files.hpp"

namespace cribbage {
namespace fs = std::filesystem;

static std::string TextOf(const fs::path& file) {
  auto text = engine::ReadFile(file);
  if (!text) throw std::runtime_error("can't read " + file.string());
  return std::move(*text);
}

void ReadAIProfiles(const fs::path& folder, AIProfileDataContainer& profiles) {
  std::vector<fs::path> files;
  for (auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.is_regular_file() && entry.path().extension() == ".json") files.push_back(entry.path());
  std::ranges::sort(files);
  LogInfo("[Load] in {} folder: {} files", folder.string(), files.size());
  for (auto& file : files) {
    const auto text = TextOf(file);
    LogDebug("[Load] file: {} json raw: {}", file.string(), text);
    try {
      profiles.AddProfiles(text);
    } catch (const std::exception& error) {
      throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what()));
    }
  }
  const fs::path map = folder / "AIProfileMap.json";
  if (!fs::exists(map)) return;
  const auto text = TextOf(map);
  LogDebug("[Load] AIProfileMap: json raw: {}", text);
  profiles.AddMap(text);
}
}
