#pragma once
#include "engine/http.hpp"

namespace services {
// All of a request but its body.
struct HttpHead {
  engine::HttpRequest request{};
  size_t body = 0;  // so many bytes follow
  bool staysOpen = true;
};
struct HttpRefusal {
  int status;
};
HttpHead ReadHttpHead(std::string_view text);  // up to the empty line; throws HttpRefusal
}
