#pragma once
#include <string>

namespace services {
// Opens an address outside the game: a web page or a page of the store.
void OpenAddress(const std::string& address);
const std::string& LastOpenedAddress();
}
