#pragma once
#include <string>

namespace engine {
// Shows a view and plays with it: names the buttons that nobody listens to, and a dialog that the player can't leave.
std::string CheckAnswers(const std::string& view);
}
