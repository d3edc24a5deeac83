#pragma once
#include <map>
#include <string>

#include "base/enums.hpp"
#include "engine/task.hpp"

namespace engine {
struct IgnoreCase {
  bool operator()(const std::string& a, const std::string& b) const;
};
using HttpHeaders = std::map<std::string, std::string, IgnoreCase>;

struct HttpRequest {
  std::string method = "GET", url{}, body{};
  HttpHeaders headers{};
  double timeout = 30;          // seconds, for all of it
  double silence = 0;           // seconds without a byte that end it, too
  bool isConfidential = false;  // follows no redirect, and without TLS stays on this machine and in private networks
};
// What became of a request: a protocol error is an answer with a status from 400 on, a data error one that came
// damaged or endless.
ENUMERATION(HttpOutcome, Success, ConnectionError, ProtocolError, DataProcessingError)
struct HttpResponse {
  int status = 0;  // 0 without a usable answer; `error` says why
  std::string body{}, error{};
  HttpHeaders headers{};
  HttpOutcome outcome = HttpOutcome::Success;
  bool wasSent = false;  // somebody may have got the request
  bool Ok() const { return status >= 200 && status < 300; }
};

// Answers on the main thread, exactly once, and never fails: no answer is an answer too.
Task<HttpResponse> SendHttp(HttpRequest request);
int HttpUnderWay();  // requests without an answer yet
}
