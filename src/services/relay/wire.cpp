#include "services/relay/wire.hpp"

#include <asio.hpp>

#include "engine/files.hpp"
#include "services/backend/backend.hpp"
#include "services/relay/words.hpp"

namespace services {
using asio::ip::tcp;

class SocketWire : public RelayWire {
 public:
  explicit SocketWire(int port) {
    socket.async_connect({asio::ip::address_v4::loopback(), uint16_t(port)}, [this](std::error_code error) {
      if (error) {
        broken = true;
        if (noRelayFound) noRelayFound();
        return;
      }
      socket.non_blocking(true);
      socket.set_option(tcp::no_delay(true));
      connected = true;
    });
  }
  void Send(const std::string& message) override {
    unsent += Framed(message);
    Move();
  }
  std::optional<std::string> Next() override {
    if (received.empty()) Move();
    if (received.empty()) return std::nullopt;
    auto message = std::move(received.front());
    received.pop_front();
    return message;
  }
  bool Broken() override { return broken && received.empty(); }

 private:
  void Move() {
    if (!connected) context.poll();
    if (!connected || broken) return;
    std::error_code error;
    if (!unsent.empty()) unsent.erase(0, socket.write_some(asio::buffer(unsent), error));
    char buffer[4096];
    do {
      const size_t size = socket.read_some(asio::buffer(buffer), error);
      if (!unframer.Take({buffer, size}, [this](std::string_view message) { received.emplace_back(message); }))
        error = asio::error::message_size;
    } while (!error);
    broken = error != asio::error::would_block;
  }

  asio::io_context context;
  tcp::socket socket{context};
  Unframer unframer;
  std::deque<std::string> received;
  std::string unsent;
  bool connected = false, broken = false;
};

std::filesystem::path RelayFolder() {
  const auto& other = Backend::atStart.folder;
  return other.empty() ? engine::DataFolder() : other;
}
std::filesystem::path RelayPortFile(const std::filesystem::path& folder) { return folder / "relay.port"; }
std::unique_ptr<RelayWire> OpenRelayWire() {
  const auto port = engine::ReadFile(RelayPortFile(RelayFolder()));
  return std::make_unique<SocketWire>(port ? std::atoi(port->c_str()) : 1);
}
}
