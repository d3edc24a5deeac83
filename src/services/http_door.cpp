#include "services/http_door.hpp"

#include <asio.hpp>
#include <unordered_map>

#include "services/http_head.hpp"

namespace services {
using asio::ip::tcp;
using Time = std::chrono::steady_clock;

namespace {
enum class Stage { Silent, Asking, Waiting, Hearing, Leaving };
struct Client {
  Client(tcp::socket socket, std::string from, uint64_t number)
      : socket(std::move(socket)), from(std::move(from)), number(number) {}
  void Go(Stage to) { stage = to, since = Time::now(); }

  tcp::socket socket;
  const std::string from;
  const uint64_t number;
  Stage stage = Stage::Silent;
  Time::time_point since = Time::now();
  std::string asked{}, answer{};
  std::unique_ptr<HttpHead> head{};
  size_t sent = 0, counted = 0;
};
using Guest = std::shared_ptr<Client>;
}

struct HttpDoor::Impl : std::enable_shared_from_this<Impl> {
  Impl(const std::string& address, uint16_t port, Handler handler, HttpLimits limits, Admission admits)
      : acceptor(context, {asio::ip::make_address(address), port}),
        handler(std::move(handler)),
        limits(limits),
        admits(std::move(admits)) {}

  asio::io_context context{1};
  tcp::acceptor acceptor;
  asio::steady_timer look{context}, acceptAgain{context};
  const Handler handler;
  const HttpLimits limits;
  const Admission admits;
  std::unordered_map<uint64_t, Guest> guests;
  uint64_t lastNumber = 0;
  size_t bytes = 0;
  std::array<char, 1 << 16> buffer;  // all read into this one

  void Accept() {
    acceptor.async_accept([this](std::error_code error, tcp::socket socket) {
      if (error == asio::error::operation_aborted) return;
      if (!error) {
        Welcome(std::move(socket));
        return Accept();
      }
      MakeRoom(Stage::Silent);  // the system has no more sockets
      acceptAgain.expires_after(std::chrono::milliseconds(10));
      acceptAgain.async_wait([this](std::error_code stopped) {
        if (!stopped) Accept();
      });
    });
  }
  void Welcome(tcp::socket socket) {
    std::error_code gone;
    const auto from = socket.remote_endpoint(gone).address().to_string();
    if (gone || (admits && !admits(from))) return;
    if (guests.size() >= limits.connections && !MakeRoom(Stage::Silent)) return;
    socket.non_blocking(true, gone);
    socket.set_option(tcp::no_delay(true), gone);
    const auto guest = std::make_shared<Client>(std::move(socket), from, ++lastNumber);
    guests[guest->number] = guest;
    Listen(guest);
  }

  void Listen(const Guest& guest) {
    guest->socket.async_wait(tcp::socket::wait_read, [this, guest](std::error_code error) {
      if (!error) Read(guest);
    });
  }
  void Read(const Guest& guest) {
    std::error_code error;
    const size_t size = guest->socket.read_some(asio::buffer(buffer), error);
    if (error && error != asio::error::would_block) return End(guest);
    if (guest->stage == Stage::Leaving || size == 0) return Listen(guest);
    guest->asked.append(buffer.data(), size);
    Consider(guest);
  }
  void Consider(const Guest& guest) {
    if (guest->stage == Stage::Silent) guest->Go(Stage::Asking);
    try {
      if (!guest->head && !TakeHead(*guest)) return Listen(guest);
      if (guest->head->body > limits.body) throw HttpRefusal{413};
    } catch (const HttpRefusal& refusal) {
      guest->head = std::make_unique<HttpHead>(HttpHead{.staysOpen = false});
      guest->asked.clear();
      return Answer(guest, {.status = refusal.status});
    }
    Count(*guest);
    if (guest->asked.size() >= guest->head->body) return Ask(guest);
    if (bytes > limits.bytes) MakeRoom(Stage::Asking);
    Listen(guest);
  }
  bool TakeHead(Client& guest) {
    constexpr std::string_view end = "\r\n\r\n";
    const auto at = guest.asked.find(end);
    if (std::min(at, guest.asked.size()) > limits.head) throw HttpRefusal{431};
    if (at == guest.asked.npos) return false;
    guest.head = std::make_unique<HttpHead>(ReadHttpHead(std::string_view(guest.asked).substr(0, at)));
    guest.asked.erase(0, at + end.size());
    return true;
  }

  // Whoever has to answer may be on another thread, forget it, or outlive the door.
  struct Question {
    std::weak_ptr<Impl> door;
    const uint64_t number;
    bool isAnswered = false;
    ~Question() {
      if (!isAnswered) Tell({});
    }
    void Tell(engine::HttpResponse response) {
      isAnswered = true;
      if (const auto there = door.lock())
        asio::post(there->context, [at = there.get(), number = number, response = std::move(response)]() mutable {
          if (const auto found = at->guests.find(number); found != at->guests.end())
            at->Answer(Guest(found->second), std::move(response));
        });
    }
  };
  void Ask(const Guest& guest) {
    guest->Go(Stage::Waiting);
    Call call{.request = std::move(guest->head->request), .from = guest->from};
    call.request.body = guest->asked.substr(0, guest->head->body);
    guest->head->request.method = call.request.method;
    guest->asked.erase(0, guest->head->body);
    call.answer = [question = std::make_shared<Question>(weak_from_this(), guest->number)](
                      engine::HttpResponse response) { question->Tell(std::move(response)); };
    handler(std::move(call));
  }
  void Answer(const Guest& guest, engine::HttpResponse response) {
    if (!response.status) return End(guest);
    if (!acceptor.is_open()) guest->head->staysOpen = false;
    auto& text = guest->answer =
        fmt::format("HTTP/1.1 {} Answer\r\nContent-Length: {}\r\n", response.status, response.body.size());
    for (auto& [name, value] : response.headers) text += name + ": " + value + "\r\n";
    text += guest->head->staysOpen ? "\r\n" : "Connection: close\r\n\r\n";
    if (guest->head->request.method != "HEAD") text += response.body;
    guest->sent = 0;
    guest->Go(Stage::Hearing);
    Write(guest);
  }
  void Write(const Guest& guest) {
    std::error_code error;
    guest->sent += guest->socket.write_some(asio::buffer(guest->answer) + guest->sent, error);
    if (error && error != asio::error::would_block) return End(guest);
    if (guest->sent == guest->answer.size()) return Next(guest);
    Count(*guest);
    if (bytes > limits.bytes) MakeRoom(Stage::Asking);
    guest->socket.async_wait(tcp::socket::wait_write, [this, guest](std::error_code failed) {
      if (!failed) Write(guest);
    });
  }
  void Next(const Guest& guest) {
    const bool staysOpen = guest->head->staysOpen;
    guest->head.reset();
    std::string().swap(guest->answer);
    Count(*guest);
    if (staysOpen) {
      guest->Go(Stage::Silent);
      return guest->asked.empty() ? Listen(guest) : Consider(guest);
    }
    // Closed at once, it would lose its answer when something has come that nobody read.
    guest->Go(Stage::Leaving);
    std::error_code gone;
    guest->socket.shutdown(tcp::socket::shutdown_send, gone);
    Listen(guest);
  }

  void Count(Client& guest) {
    const size_t now = guest.asked.size() + guest.answer.size();
    bytes += now - std::exchange(guest.counted, now);
  }
  void End(const Guest& guest) {
    bytes -= std::exchange(guest->counted, 0);
    std::error_code gone;
    guest->socket.close(gone);
    guests.erase(guest->number);
  }
  // A tenth of those who have asked nothing yet, or haven't taken their answers, and of them the oldest.
  bool MakeRoom(Stage from) {
    std::vector<Guest> waitedFor;
    for (auto& [number, guest] : guests)
      if (guest->stage != Stage::Waiting && guest->stage >= from) waitedFor.push_back(guest);
    const auto end = waitedFor.begin() + long((waitedFor.size() + 9) / 10);
    std::nth_element(waitedFor.begin(), end, waitedFor.end(), [](auto& a, auto& b) { return a->since < b->since; });
    std::for_each(waitedFor.begin(), end, [&](auto& guest) { End(guest); });
    return !waitedFor.empty();
  }
  void Look() {
    std::vector<Guest> late;
    for (auto& [number, guest] : guests) {
      const bool isClosing = !acceptor.is_open() && guest->stage != Stage::Hearing;
      const auto longest = isClosing                       ? std::chrono::seconds(0)
                           : guest->stage == Stage::Silent ? limits.silence
                                                           : limits.patience;
      if (guest->stage != Stage::Waiting && Time::now() - guest->since > longest) late.push_back(guest);
    }
    for (auto& guest : late) End(guest);
    if (!acceptor.is_open() && guests.empty()) return;
    look.expires_after(std::chrono::milliseconds(acceptor.is_open() ? 1000 : 20));
    look.async_wait([this](std::error_code stopped) {
      if (!stopped) Look();
    });
  }
};

HttpDoor::HttpDoor(const std::string& address, uint16_t port, Handler handler, HttpLimits limits, Admission admits)
    : impl(std::make_shared<Impl>(address, port, std::move(handler), limits, std::move(admits))) {}
HttpDoor::~HttpDoor() = default;
uint16_t HttpDoor::Port() const { return impl->acceptor.local_endpoint().port(); }
asio::io_context& HttpDoor::Context() const { return impl->context; }
void HttpDoor::Run() {
  impl->Accept();
  impl->Look();
  impl->context.run();
}
void HttpDoor::Close() {
  impl->acceptor.close();
  impl->look.cancel();
  impl->Look();
}
}
