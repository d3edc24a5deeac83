#include "app/CacheManager.hpp"

#include "base/log.hpp"
#include "engine/files.hpp"
#include "engine/time.hpp"

namespace cribbage {
using std::filesystem::path;
using FileTime = std::filesystem::file_time_type;

// Names come from the network: none may lead out of the folder.
static void Check(const std::string& part) {
  if (part.empty() || part == "." || part == ".." || part.find_first_of(std::string("/\\\0", 3)) != part.npos)
    throw std::invalid_argument("'" + part + "' is no name for a file");
}
static path PathForCategory(const std::string& category) {
  Check(category);
  return engine::DataFolder() / "cache" / category;
}
static path PathForName(const std::string& name, const std::string& category) {
  Check(name);
  return PathForCategory(category) / name;
}
static FileTime Now() { return std::chrono::file_clock::from_sys(engine::TheClock().UtcNow()); }

std::optional<engine::Bitmap> CacheManager::textureNamed(const std::string& name, const std::string& category,
                                                         int64_t ttl) {
  const auto file = PathForName(name, category);
  if (!exists(file)) return std::nullopt;
  std::optional<engine::Bitmap> texture;
  if (ttl == 0 || Now() - last_write_time(file) <= std::chrono::seconds(ttl))
    texture = engine::DecodePicture(engine::ReadFile(file).value_or(""));
  if (!texture) remove(file);
  return texture;
}

void CacheManager::setTextureNamed(const engine::Bitmap& texture, const std::string& name,
                                   const std::string& category) {
  Guarded("picture cache", [&] {
    const auto file = PathForName(name, category);
    create_directories(file.parent_path());
    engine::SavePng(texture, file);
    last_write_time(file, Now());
  });
}
}
