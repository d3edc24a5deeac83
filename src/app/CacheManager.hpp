#pragma once
#include <optional>
#include <string>

#include "engine/bitmap.hpp"

namespace cribbage {
// Downloaded pictures, kept as files by category for some time.
struct CacheManager {
  // Nothing when there is none, or when it is older than `ttl` seconds (0: never too old) or damaged.
  static std::optional<engine::Bitmap> textureNamed(const std::string& name, const std::string& category,
                                                    int64_t ttl = 0);
  static void setTextureNamed(const engine::Bitmap& texture, const std::string& name, const std::string& category);
};
}
