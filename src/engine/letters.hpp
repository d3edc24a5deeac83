#pragma once
#include <string>

#include "base/event.hpp"

namespace engine {
// What is typed while no text field has the focus: shortcuts.
Event<const std::string&>& TheLetters();
}
