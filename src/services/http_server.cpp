#include "services/http_server.hpp"

#include <asio.hpp>
#include <thread>

#include "base/log.hpp"
#include "services/http_door.hpp"

namespace services {
struct HttpServer::Impl : std::enable_shared_from_this<Impl> {
  Impl(Handler handler, uint16_t port) : handler(std::move(handler)), port(port) {}

  const Handler handler;  // of the main thread
  const uint16_t port;
  Faults faults;  // of the door's, as all below
  std::vector<HttpDoor::Call> unanswered;
  HttpDoor door{"127.0.0.1", port, [this](HttpDoor::Call call) { Take(std::move(call)); }, {.body = 16 << 20}};
  std::thread thread;

  void Take(HttpDoor::Call call) {
    if (faults.silent) return unanswered.push_back(std::move(call));
    if (faults.delay <= 0) return Answer(std::move(call));
    const auto timer = std::make_shared<asio::steady_timer>(door.Context());
    timer->expires_after(std::chrono::microseconds(int64_t(faults.delay * 1e6)));
    timer->async_wait([this, timer, call = std::move(call)](std::error_code) mutable { Answer(std::move(call)); });
  }
  void Answer(HttpDoor::Call call) {
    if (faults.hangsUp) return;
    if (faults.status) return call.answer({.status = faults.status, .body = faults.body});
    engine::PostToMain([self = weak_from_this(), call = std::move(call)] {
      engine::HttpResponse response{.status = 500};
      if (const auto server = self.lock()) {
        base::Guarded("local server", [&] { response = server->handler(call.request); });
        call.answer(std::move(response));
      }
    });
  }
};

HttpServer::HttpServer(Handler handler, uint16_t port) : impl(std::make_shared<Impl>(std::move(handler), port)) {
  impl->thread = std::thread([door = &impl->door] { door->Run(); });
}
HttpServer::~HttpServer() {
  impl->door.Context().stop();
  impl->thread.join();
}
std::string HttpServer::Address() const { return fmt::format("http://127.0.0.1:{}", impl->door.Port()); }
void HttpServer::SetFaults(Faults faults) {
  asio::post(impl->door.Context(), [impl = impl.get(), faults] { impl->faults = faults; });
}
}
