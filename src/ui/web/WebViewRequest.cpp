#include "ui/web/WebViewRequest.hpp"

#include "base/log.hpp"
#include "base/secrets.hpp"

namespace cribbage {
static std::string Escaped(const std::string& text) {
  std::string escaped;
  for (const char c : text) {
    const bool plain = std::isalnum(uint8_t(c)) || std::strchr("-_.~", c);
    escaped += plain ? std::string(1, c) : fmt::format("%{:02X}", uint8_t(c));
  }
  return escaped;
}
template <class F>
static std::string Joined(const WebViewRequest::Parameters& parameters, F form) {
  std::string all;
  for (auto& [key, value] : parameters) all += (all.empty() ? "" : "&") + key + "=" + form(value);
  return all;
}

WebViewRequest WebViewRequest::GetRequest(std::string url, Parameters parameters) {
  return {.url = std::move(url), .postParams = std::move(parameters), .postData = {}};
}

WebViewRequest WebViewRequest::PostRequest(std::string url, Parameters parameters) {
  const auto asItIs = [](const std::string& value) { return value; };
  WebViewRequest request{
      .url = std::move(url), .requestType = RequestType::POST, .postParams = std::move(parameters), .postData = {}};
  request.postData = Joined(request.postParams, asItIs);
  Json logged = Json::object();
  for (auto& [key, value] : request.postParams) logged[key] = value;
  LogInfo("WebViewRequest.postData: {}", WithoutSecrets(logged).dump());
  return request;
}

std::string WebViewRequest::urlWithQueryString() const { return url + "?" + Joined(postParams, Escaped); }
}
