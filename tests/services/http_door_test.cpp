#include "services/http_door.hpp"

#include <gtest/gtest.h>

#include <asio.hpp>
#include <thread>

namespace services {
using asio::ip::tcp;

// What it answers is what it was asked.
struct Echo {
  explicit Echo(HttpLimits limits = {}, HttpDoor::Admission admits = {})
      : door(
            "127.0.0.1", 0, [](HttpDoor::Call call) { call.answer({.status = 200, .body = call.request.body}); },
            limits, std::move(admits)),
        thread([this] { door.Run(); }) {}
  ~Echo() {
    asio::post(door.Context(), [this] { door.Close(); });
  }
  HttpDoor door;
  std::jthread thread;
};

struct Stranger {
  explicit Stranger(const Echo& echo) { socket.connect({asio::ip::address_v4::loopback(), echo.door.Port()}); }
  void Say(const std::string& text) {
    std::error_code gone;
    asio::write(socket, asio::buffer(text), gone);
  }
  std::string HearAll() {  // until it hangs up
    std::string heard;
    std::error_code end;
    asio::read(socket, asio::dynamic_buffer(heard), end);
    return heard;
  }
  asio::io_context context;
  tcp::socket socket{context};
};
static std::string Post(const std::string& body, const std::string& headers = "") {
  return "POST / HTTP/1.1\r\n" + headers + "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

TEST(HttpDoor, AnswersInOrderWhateverComesAtOnce) {
  const Echo echo;
  Stranger one(echo);
  one.Say(Post("first") + Post("") + Post(std::string(100000, 'x')) + Post("last", "Connection: close\r\n"));
  const auto heard = one.HearAll();
  EXPECT_LT(heard.find("first"), heard.find("xxx"));
  EXPECT_TRUE(heard.ends_with("Connection: close\r\n\r\nlast")) << heard.substr(heard.size() - 100);
  size_t answers = 0;
  for (size_t at = 0; (at = heard.find("HTTP/1.1 200", at)) != heard.npos; ++at) ++answers;
  EXPECT_EQ(answers, 4u);
}

TEST(HttpDoor, RefusesWhatIsNoRequest) {
  const struct {
    const char* name;
    std::string said;
    int status;
  } cases[] = {
      {"noise", "\x16\x03\x01\r\n\r\n", 400},
      {"another protocol", "GET / SPDY/9\r\n\r\n", 400},
      {"no path", "GET http://elsewhere/ HTTP/1.1\r\n\r\n", 400},
      {"a header without a name", "GET / HTTP/1.1\r\n: x\r\n\r\n", 400},
      {"a space before the colon", "GET / HTTP/1.1\r\nContent-Length : 5\r\n\r\n", 400},
      {"two lengths", "POST / HTTP/1.1\r\nContent-Length: 5\r\ncontent-length: 6\r\n\r\n", 400},
      {"a length below zero", "POST / HTTP/1.1\r\nContent-Length: -5\r\n\r\n", 400},
      {"a body in pieces", "POST / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n0\r\n\r\n", 411},
      {"a body too long", "POST / HTTP/1.1\r\nContent-Length: 1048577\r\n\r\n", 413},
      {"a length beyond all numbers", "POST / HTTP/1.1\r\nContent-Length: 99999999999999999999999\r\n\r\n", 413},
      {"a head without end", "GET / HTTP/1.1\r\nA: " + std::string(20000, 'a'), 431},
  };
  const Echo echo;
  for (auto& [name, said, status] : cases) {
    Stranger stranger(echo);
    stranger.Say(said);
    const auto heard = stranger.HearAll();
    EXPECT_TRUE(heard.starts_with("HTTP/1.1 " + std::to_string(status))) << name << ": " << heard;
  }
}

TEST(HttpDoor, WhoeverKeepsItWaitingMakesRoomForOthers) {
  const struct {
    const char* name;
    HttpLimits limits;
    std::string said;
  } cases[] = {
      {"silent", {.connections = 20}, ""},
      {"in the middle of a request", {.connections = 20}, "POST / HT"},
      {"with large requests",
       {.bytes = 1 << 20},
       "POST / HTTP/1.1\r\nContent-Length: 100000\r\n\r\n" + std::string(99999, 'x')},
  };
  for (auto& [name, limits, said] : cases) {
    const Echo echo(limits);
    std::vector<std::unique_ptr<Stranger>> crowd;
    for (int i = 0; i < 100; ++i) crowd.push_back(std::make_unique<Stranger>(echo)), crowd.back()->Say(said);
    Stranger one(echo);
    one.Say(Post("hello", "Connection: close\r\n"));
    EXPECT_TRUE(one.HearAll().ends_with("hello")) << name;
  }
}

TEST(HttpDoor, LetsInOnlyWhoMay) {
  const Echo echo({}, [](const std::string& address) { return address != "127.0.0.1"; });
  Stranger one(echo);
  one.Say(Post("hello"));
  EXPECT_EQ(one.HearAll(), "");
}

TEST(HttpDoor, AnswersWhoeverHasAskedBeforeItCloses) {
  std::function<void(engine::HttpResponse)> answer;
  std::atomic<bool> isAsked = false;
  HttpDoor door("127.0.0.1", 0, [&](HttpDoor::Call call) { answer = std::move(call.answer), isAsked = true; });
  std::jthread thread([&] { door.Run(); });
  asio::io_context context;
  tcp::socket socket(context);
  socket.connect({asio::ip::address_v4::loopback(), door.Port()});
  asio::write(socket, asio::buffer(Post("")));
  while (!isAsked) std::this_thread::yield();
  asio::post(door.Context(), [&] { door.Close(); });
  answer({.status = 200, .body = "late"});
  std::string heard;
  std::error_code end;
  asio::read(socket, asio::dynamic_buffer(heard), end);
  EXPECT_TRUE(heard.ends_with("late")) << heard;
}
}
