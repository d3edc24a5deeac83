/*
 * Copies the shipped profiles into a folder of the device and reads them into one shared
 * container. LoadStatic controls both steps: a preference key tells whether the copies are
 * complete, and a failed read of older copies leads to one new copy and a second read. Loaded
 * gives out whatever the last attempt put into the container.
 */
#include "opponents/AIProfileStore.hpp"

#include "base/log.hpp"
#include "engine/files.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
namespace fs = std::filesystem;
using engine::Preferences;

static std::string TextOf(const fs::path& file) {
  auto text = engine::ReadFile(file);
  if (!text) throw std::runtime_error("can't read " + file.string());
  return std::move(*text);
}

void AIProfileStore::LoadStatic(const std::vector<std::string>& files) {
  const fs::path folder = engine::DataFolder() / DDAIFolderPath;
  const auto load = [&] {
    // Emptied for each attempt, so that the second doesn't add to what a failed first one had
    // read.
    staticInstance = {};
    return Guarded("loading the profiles of the computer players", [&] {
      if (Preferences::Int(PrepareDDAIDataKey) != 1) PrepareData(files, folder);
      Read(folder, staticInstance);
    });
  };
  // Must be asked before load(), which may set the key itself. Files copied during this very call
  // aren't copied a second time.
  const bool hadCopies = Preferences::Int(PrepareDDAIDataKey) == 1;
  if (!load() && hadCopies) {  // damaged ones are made anew
    Preferences::Delete(PrepareDDAIDataKey);
    load();
  }
  std::string names;
  for (auto& [name, profile] : staticInstance.GetAll()) names += " " + name;
  LogInfo("AIProfile GameData loaded, available profiles:{}", names);
}

// Marked as done only when every file was copied; otherwise the next start tries again.
void AIProfileStore::PrepareData(const std::vector<std::string>& files, const fs::path& folder) {
  fs::create_directories(folder);
  LogInfo("[PrepareData] ddaifiles : {} files", files.size());
  bool complete = !files.empty();
  for (auto& name : files)
    complete &= Guarded(("copying " + name).c_str(), [&] {
      // Just the file name is kept: "a/x.json" lands as "x.json" directly in the folder. A failed
      // copy doesn't stop the remaining ones.
      engine::WriteFile(folder / fs::path(name).filename(), TextOf(engine::AssetPath(name)));
    });
  if (complete) Preferences::Set(PrepareDDAIDataKey, 1);
}

void AIProfileStore::Read(const fs::path& folder, AIProfileDataContainer& profiles) {
  std::vector<fs::path> files;
  for (auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.is_regular_file() && entry.path().extension() == ".json") files.push_back(entry.path());
  // A directory is listed in no particular order; sorting makes profiles load in the same order
  // each time.
  std::ranges::sort(files);
  LogInfo("[Load] in {} folder: {} files", folder.string(), files.size());
  for (auto& file : files) {
    const auto text = TextOf(file);
    LogDebug("[Load] file: {} json raw: {}", file.string(), text);
    try {
      profiles.AddProfiles(text);
    } catch (const std::exception& error) {
      // Adds the path, so that the log names the faulty file.
      throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what()));
    }
  }
  const fs::path map = folder / "AIProfileMap.json";
  if (fs::exists(map)) profiles.AddMap(TextOf(map));
}
}
