#pragma once
#include <asio/io_context.hpp>
#include <chrono>

#include "engine/http.hpp"

namespace services {
// How much may be asked at once. When it isn't enough for all, whoever has kept the door waiting longest goes.
struct HttpLimits {
  size_t connections = 10000, head = 16 << 10, body = 1 << 20;
  size_t bytes = 256 << 20;           // of all requests and answers that are under way
  std::chrono::seconds silence{60};   // between two requests
  std::chrono::seconds patience{20};  // with one that has begun, or with who doesn't take his answer
};

// HTTP/1.1, for this process or for strangers, on one thread. Whoever is silent costs about a kilobyte.
class HttpDoor {
 public:
  struct Call {
    engine::HttpRequest request{};                       // url: from the first slash on
    std::string from{};                                  // an address, such as "192.168.1.2"
    std::function<void(engine::HttpResponse)> answer{};  // once, from any thread; whoever drops it hangs up
  };
  using Handler = std::function<void(Call call)>;                     // on the door's thread
  using Admission = std::function<bool(const std::string& address)>;  // all may come in without one
  HttpDoor(const std::string& address, uint16_t port, Handler handler, HttpLimits limits = {}, Admission admits = {});
  ~HttpDoor();
  uint16_t Port() const;
  asio::io_context& Context() const;
  void Run();    // until it is closed and everybody has his answer, or the context is stopped
  void Close();  // on the door's thread

 private:
  struct Impl;
  std::shared_ptr<Impl> impl;
};
}
