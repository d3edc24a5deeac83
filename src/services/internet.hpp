#pragma once
#include "services/http_server.hpp"

namespace services {
// Stands in for a public web site that says whether the internet is there. Its faults make the game offline, its
// connection slow, or the answer wrong.
HttpServer& LocalInternet();
}
