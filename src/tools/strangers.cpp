#include "tools/strangers.hpp"

#include <asio.hpp>

#include "services/relay/server.hpp"

namespace tools {
using asio::ip::tcp;
using services::RelayRoom;
using services::RelayWord;

// All that one says at once.
static std::string SpeechOf(int number) {
  std::string speech;
  const auto say = [&](const std::string& message, int times = 1) {
    for (int i = 0; i < times; ++i) speech += services::Framed(message);
  };
  const auto login = Said(RelayWord::Login, services::RelayLogin{fmt::format("stranger {}", number), "one"});
  const auto shout = "e\x02" + std::string(services::kMostSaid - 10, 'x');
  const auto own = RelayRoom{.name = fmt::format("Strange-{}", number), .properties = {{"Stranger", number}}};
  const auto sitDown = Said(RelayWord::JoinRoom, RelayRoom{.name = VictimsRoom(number)});
  const auto mischief = MischiefOf(number);
  if (mischief != Mischief::KeepsLine) say(login);
  switch (mischief) {
    case Mischief::KeepsLine: break;
    case Mischief::ShoutsAtWaiting: say(Said(RelayWord::JoinRandomRoom, RelayRoom{})), say(shout, 30); break;
    case Mischief::ShoutsInGame: say(sitDown), say(shout, 30); break;
    case Mischief::ComesBack: say(sitDown); break;
    case Mischief::LeavesTables: say(Said(RelayWord::CreateRoom, own)), say("f" + shout.substr(1)); break;
    case Mischief::SeeksAll: say(Said(RelayWord::JoinRandomRoom, own), 100); break;
    case Mischief::LogsInAgain: say(login, 100); break;
    case Mischief::Pings: say("p", 1000); break;
  }
  return speech;
}

struct Stranger {
  Stranger(asio::io_context& context, uint16_t port, int number)
      : speech(SpeechOf(number)),
        pause(MischiefOf(number) == Mischief::ComesBack ? 50 : 500),
        port(port),
        socket(context),
        timer(context) {}
  const std::string speech;
  const std::chrono::milliseconds pause;
  const uint16_t port;
  tcp::socket socket;
  asio::steady_timer timer;
  std::array<char, 4096> heard;

  void ComeIn(std::chrono::milliseconds wait) {
    timer.expires_after(wait);
    timer.async_wait([this](std::error_code) { Come(); });
  }
  void Come() {
    ComeIn(pause);
    socket = tcp::socket(timer.get_executor());
    socket.async_connect({asio::ip::address_v4::loopback(), port}, [this](std::error_code error) {
      if (error) return;
      socket.set_option(asio::socket_base::linger(true, 0), error);  // else the system runs out of ports
      asio::async_write(socket, asio::buffer(speech), [](std::error_code, size_t) {});
      Read();
    });
  }
  void Read() {
    socket.async_read_some(asio::buffer(heard), [this](std::error_code error, size_t) {
      if (!error) Read();
    });
  }
};

void SpoilEvening(uint16_t relayPort) {
  services::AllowManySockets();
  asio::io_context context{1};
  std::list<Stranger> all;
  for (int i = 0; i < kStrangers; ++i)
    all.emplace_back(context, relayPort, i).ComeIn(std::chrono::milliseconds(i * 500 / kStrangers));
  context.run();
}
}
