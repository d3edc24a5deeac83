#pragma once
#include <string>

namespace cribbage {
// The start leads to the lobby, for a new player too, and there to this screen alone.
void OpenAtStart(const std::string& nameAndWord);
bool HasScreenAtStart();
}
