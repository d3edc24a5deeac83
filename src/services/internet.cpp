#include "services/internet.hpp"

namespace services {
HttpServer& LocalInternet() {
  static HttpServer site([](const engine::HttpRequest&) { return engine::HttpResponse{.status = 200}; });
  return site;
}
}
