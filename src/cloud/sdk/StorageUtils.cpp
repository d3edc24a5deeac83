/*
 * Reads and writes text files in the data folder on a background task, and can fill a gap there
 * from the files shipped with the game.
 */
#include "cloud/sdk/StorageUtils.hpp"

#include "base/log.hpp"
#include "engine/files.hpp"

namespace cribbage {
static void WriteInFolder(const std::filesystem::path& file, const std::string& text) {
  std::filesystem::create_directories(file.parent_path());
  engine::WriteFile(file, text);
}

engine::Task<> StorageUtils::SaveToPersistentData(std::string path, std::string text) {
  // The path is resolved and the text moved into the closure now, so the background work needs
  // nothing from the caller.
  return engine::Background(
      [file = engine::DataFolder() / path, text = std::move(text)] { WriteInFolder(file, text); });
}

engine::Task<std::optional<std::string>> StorageUtils::ReadTextFromPersistentData(std::string path, bool seed) {
  const auto file = engine::DataFolder() / path;
  // Seeds only where the player has no file, so saved data isn't overwritten, and only if the
  // package has one, as the copy throws for a missing source.
  if (seed && !std::filesystem::exists(file) && std::filesystem::exists(engine::AssetPath("streaming/" + path)))
    co_await CopyStreamingAssetToPersistentData(path, path);
  // Read after the copy has finished, so a seeded file is found at once.
  auto text = co_await engine::Background([file] { return engine::ReadFile(file); });
  if (!text) LogInfo("File does not exist");
  co_return text;
}

engine::Task<> StorageUtils::CopyStreamingAssetToPersistentData(std::string source, std::string destination) {
  return engine::Background([from = engine::AssetPath("streaming/" + source), to = engine::DataFolder() / destination] {
    const auto text = engine::ReadFile(from);
    if (!text) throw std::runtime_error("no such file: " + from.string());
    WriteInFolder(to, *text);
  });
}
}
