#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/http.hpp"

namespace services {
// A real HTTP server on the loopback address, in this process. Its handler runs on the main thread, in a frame.
class HttpServer {
 public:
  using Handler = std::function<engine::HttpResponse(const engine::HttpRequest&)>;  // url: from the first slash on
  explicit HttpServer(Handler handler, uint16_t port = 0);                          // a free one
  ~HttpServer();                // open connections end without an answer
  std::string Address() const;  // "http://127.0.0.1:PORT"

  // What an outage looks like from outside.
  struct Faults {
    bool silent = false;   // takes the request and never answers
    double delay = 0;      // seconds before an answer
    int status = 0;        // answers with this instead of asking the handler
    std::string body{};    // and this text
    bool hangsUp = false;  // closes the connection instead
  };
  void SetFaults(Faults faults);

 private:
  struct Impl;
  std::shared_ptr<Impl> impl;
};
}
