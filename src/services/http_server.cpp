#include "services/http_server.hpp"

#include <asio.hpp>
#include <thread>

#include "base/log.hpp"

namespace services {
using asio::ip::tcp;
using Timer = asio::steady_timer;

struct HttpServer::Impl : std::enable_shared_from_this<Impl> {
  struct Connection {
    explicit Connection(tcp::socket socket) : socket(std::move(socket)), timer(this->socket.get_executor()) {}
    tcp::socket socket;
    Timer timer;
    std::string data, answer;
  };
  using Client = std::shared_ptr<Connection>;
  static constexpr size_t kMostBytes = 16 << 20;

  asio::io_context context;
  tcp::acceptor acceptor{context, {asio::ip::address_v4::loopback(), 0}};
  Faults faults;  // of the server's thread, as all but the handler
  std::map<int, Client> asking;
  int lastAsked = 0;
  Handler handler;  // of the main thread
  std::thread thread;

  void Accept() {
    acceptor.async_accept([this](std::error_code error, tcp::socket socket) {
      if (error) return;
      ReadHead(std::make_shared<Connection>(std::move(socket)));
      Accept();
    });
  }

  void ReadHead(Client client) {
    asio::async_read_until(client->socket, asio::dynamic_buffer(client->data, kMostBytes), "\r\n\r\n",
                           [this, client](std::error_code error, size_t headSize) {
                             if (!error) ReadBody(client, ParseHead(client->data, headSize), headSize);
                           });
  }
  static engine::HttpRequest ParseHead(const std::string& data, size_t headSize) {
    engine::HttpRequest request;
    std::istringstream head(data.substr(0, headSize));
    std::string line, version;
    std::getline(head, line);
    std::istringstream(line) >> request.method >> request.url >> version;
    while (std::getline(head, line))
      if (const auto colon = line.find(':'); colon != line.npos) {
        const auto from = std::min(line.find_first_not_of(' ', colon + 1), line.size());
        request.headers[line.substr(0, colon)] = line.substr(from, line.find_last_not_of("\r ") + 1 - from);
      }
    return request;
  }

  void ReadBody(Client client, engine::HttpRequest request, size_t headSize) {
    const size_t size = std::strtoull(request.headers["Content-Length"].c_str(), nullptr, 10);
    if (size > kMostBytes) return;
    const size_t there = client->data.size() - headSize;
    asio::async_read(client->socket, asio::dynamic_buffer(client->data),
                     asio::transfer_exactly(size > there ? size - there : 0),
                     [this, client, request, headSize, size](std::error_code error, size_t) mutable {
                       if (error) return;
                       request.body = client->data.substr(headSize, size);
                       Answer(client, std::move(request));
                     });
  }

  void Answer(Client client, engine::HttpRequest request) {
    if (faults.silent) return Hold(client);
    client->timer.expires_after(std::chrono::microseconds(int64_t(faults.delay * 1e6)));
    client->timer.async_wait([this, client, request = std::move(request)](std::error_code error) {
      if (error || faults.hangsUp) return;
      if (faults.status) return Write(client, {.status = faults.status, .body = faults.body}, request.method);
      asking[++lastAsked] = client;
      engine::PostToMain([self = weak_from_this(), number = lastAsked, request] {
        if (const auto server = self.lock()) server->Handle(number, request);
      });
    });
  }
  void Handle(int number, const engine::HttpRequest& request) {
    engine::HttpResponse response{.status = 500};
    base::Guarded("local server", [&] { response = handler(request); });
    asio::post(context, [this, number, response, method = request.method] {
      Write(asking.extract(number).mapped(), response, method);
    });
  }
  void Hold(Client client) {  // until the client gives up
    client->socket.async_wait(tcp::socket::wait_read, [client](std::error_code) {});
  }

  void Write(Client client, const engine::HttpResponse& response, const std::string& method) {
    client->answer = fmt::format("HTTP/1.1 {} Answer\r\nConnection: close\r\n", response.status);
    for (auto& [name, value] : response.headers) client->answer += name + ": " + value + "\r\n";
    client->answer += fmt::format("Content-Length: {}\r\n\r\n", response.body.size());
    if (method != "HEAD") client->answer += response.body;
    asio::async_write(client->socket, asio::buffer(client->answer), [client](std::error_code, size_t) {});
  }
};

HttpServer::HttpServer(Handler handler) : impl(std::make_shared<Impl>()) {
  impl->handler = std::move(handler);
  impl->Accept();
  impl->thread = std::thread([context = &impl->context] { context->run(); });
}
HttpServer::~HttpServer() {
  impl->context.stop();
  impl->thread.join();
}
std::string HttpServer::Address() const {
  return fmt::format("http://127.0.0.1:{}", impl->acceptor.local_endpoint().port());
}
void HttpServer::SetFaults(Faults faults) {
  asio::post(impl->context, [impl = impl.get(), faults] { impl->faults = faults; });
}
}
