#pragma once
#include <string>
#include <utility>
#include <vector>

namespace cribbage {
struct WebViewRequest {
  using Parameters = std::vector<std::pair<std::string, std::string>>;  // in the order they are sent
  enum class RequestType { GET, POST };
  std::string url;
  RequestType requestType = RequestType::GET;
  Parameters postParams;
  std::string postData;

  static WebViewRequest GetRequest(std::string url, Parameters parameters = {});
  static WebViewRequest PostRequest(std::string url, Parameters parameters);  // values go as they are
  std::string urlWithQueryString() const;
};
}
