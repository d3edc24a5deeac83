#pragma once
#include "services/http_server.hpp"

namespace services {
// What is downloaded apart from the game: the files of assets/backend/bundles, by their names.
HttpServer& LocalContent();
bool HasContent(const std::string& name);
std::optional<std::string> ReadContent(const std::string& name);  // nothing for anything else
}
