#include "services/http_server.hpp"
#include "tests/engine/run.hpp"

namespace services {
using engine::HttpRequest;
using engine::HttpResponse;

static HttpResponse Ask(HttpRequest request) {
  auto answer = engine::SendHttp(std::move(request));
  RunInRealTime([&] { return answer.Done(); });
  return answer.Result();
}

TEST(Http, RequestsAndAnswersArriveWhole) {
  HttpServer server([](const HttpRequest& request) {
    return HttpResponse{.status = 201,
                        .body = request.method + " " + request.url + " " + request.headers.at("x-name") + request.body,
                        .error = {},
                        .headers = {{"X-Answer", "yes"}}};
  });
  const std::string large(300000, 'b');
  const auto answer =
      Ask({.method = "POST", .url = server.Address() + "/a?b=1", .body = large, .headers = {{"X-Name", "Ann"}}});
  EXPECT_EQ(answer.status, 201);
  EXPECT_EQ(answer.headers.at("x-answer"), "yes");
  EXPECT_TRUE(answer.body == "POST /a?b=1 Ann" + large) << answer.body.substr(0, 100);
  EXPECT_TRUE(answer.Ok());
  EXPECT_EQ(Ask({.method = "HEAD", .url = server.Address() + "/", .headers = {{"X-Name", "Ann"}}}).body, "");
}

TEST(Http, OutagesAreAnswersToo) {
  auto server = std::make_unique<HttpServer>([](const HttpRequest&) -> HttpResponse { throw std::runtime_error("x"); });
  const std::string address = server->Address();
  EXPECT_EQ(Ask({.url = address}).status, 500);
  server->SetFaults({.status = 404});
  EXPECT_EQ(Ask({.url = address}).status, 404);
  server->SetFaults({.silent = true});
  const auto late = Ask({.url = address, .timeout = .05});
  EXPECT_EQ(late.status, 0);
  EXPECT_NE(late.error, "");
  server.reset();
  EXPECT_EQ(Ask({.url = address}).status, 0);
  EXPECT_EQ(Ask({.url = "file:///etc/hostname"}).status, 0);
}

TEST(Http, TellsWhatBecameOfARequest) {
  HttpServer server([](const HttpRequest& request) -> HttpResponse {
    if (request.url == "/moved") return {.status = 303, .headers = {{"Location", "/new"}}};
    if (request.url == "/damaged") return {.status = 200, .body = "no gzip", .headers = {{"Content-Encoding", "gzip"}}};
    if (request.url == "/missing") return {.status = 404};
    return {.status = 200, .body = request.method + request.body};
  });
  const auto outcome = [&](const char* path) { return Name(Ask({.url = server.Address() + path}).outcome); };
  EXPECT_EQ(outcome("/"), "Success");
  EXPECT_EQ(outcome("/missing"), "ProtocolError");
  EXPECT_EQ(outcome("/damaged"), "DataProcessingError");
  server.SetFaults({.hangsUp = true});
  EXPECT_EQ(outcome("/"), "ConnectionError");
  server.SetFaults({});
  EXPECT_EQ(Ask({.method = "POST", .url = server.Address() + "/moved", .body = "x"}).body, "GET");
  EXPECT_EQ(Ask({.method = "PUT", .url = server.Address() + "/", .body = "x"}).body, "PUTx");
}
}
