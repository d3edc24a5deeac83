#pragma once
#include <map>
#include <string>

#include "engine/task.hpp"

namespace engine {
struct IgnoreCase {
  bool operator()(const std::string& a, const std::string& b) const;
};
using HttpHeaders = std::map<std::string, std::string, IgnoreCase>;

struct HttpRequest {
  std::string method = "GET", url, body;
  HttpHeaders headers;
  double timeout = 30;  // seconds, for all of it
};
struct HttpResponse {
  int status = 0;  // 0 when nobody answered; `error` says why
  std::string body, error;
  HttpHeaders headers;
  bool Ok() const { return status >= 200 && status < 300; }
};

// Answers on the main thread, exactly once, and never fails: no answer is an answer too.
Task<HttpResponse> SendHttp(HttpRequest request);
}
