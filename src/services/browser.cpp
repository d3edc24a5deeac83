#include "services/browser.hpp"

#include <SDL.h>

#include <algorithm>
#include <cstdlib>

#include "base/log.hpp"

namespace services {
static std::string lastOpened;
const std::string& LastOpenedAddress() { return lastOpened; }

// Many addresses come from outside, and the phone would open files and programs as well.
static bool LeadsToAPage(const std::string& address) {
  constexpr const char* kSchemes[] = {"https://", "http://", "market://", "amzn://"};
  return std::any_of(std::begin(kSchemes), std::end(kSchemes), [&](auto* way) { return address.starts_with(way); });
}
void OpenAddress(const std::string& address) {
  if (!LeadsToAPage(address)) return LogError("Not opened: {}", address);
  lastOpened = address;
  // Without a display there is nobody to read it.
  if (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY")) SDL_OpenURL(address.c_str());
}
}
