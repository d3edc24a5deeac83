#pragma once
#include <optional>
#include <string>

namespace cribbage {
struct CatalogItem;

// How the wheel shows what a catalogue item brings.
struct WheelPrize {
  std::string sprite;
  int amount = 0;  // of coins, or of the items in it
  static std::optional<WheelPrize> Of(const CatalogItem* item);
  static std::string Picture(const std::string& sprite, bool isJackpot);
};
}
