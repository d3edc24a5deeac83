#include "services/browser.hpp"

#include <SDL.h>

#include <cstdlib>

namespace services {
static std::string lastOpened;
const std::string& LastOpenedAddress() { return lastOpened; }

void OpenAddress(const std::string& address) {
  lastOpened = address;
  // Without a display there is nobody to read it.
  if (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY")) SDL_OpenURL(address.c_str());
}
}
