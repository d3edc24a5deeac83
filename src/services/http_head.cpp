#include "services/http_head.hpp"

#include <charconv>

namespace services {
static std::string_view TakeUntil(std::string_view& text, std::string_view end) {
  const auto at = std::min(text.find(end), text.size());
  const auto taken = text.substr(0, at);
  text.remove_prefix(std::min(at + end.size(), text.size()));
  return taken;
}
static std::string_view Trimmed(std::string_view text) {
  constexpr auto space = " \t";
  text.remove_prefix(std::min(text.find_first_not_of(space), text.size()));
  return text.substr(0, text.find_last_not_of(space) + 1);
}
static size_t ReadLength(const std::string& text) {
  size_t length = 0;
  const auto [stopped, error] = std::from_chars(text.data(), text.data() + text.size(), length);
  if (error == std::errc::result_out_of_range) throw HttpRefusal{413};
  if (error != std::errc() || stopped != text.data() + text.size()) throw HttpRefusal{400};
  return length;
}

// Strict: a proxy in front must never see other requests in the same bytes.
HttpHead ReadHttpHead(std::string_view text) {
  HttpHead head;
  auto first = TakeUntil(text, "\r\n");
  head.request.method = TakeUntil(first, " ");
  head.request.url = TakeUntil(first, " ");
  if (head.request.method.empty() || !head.request.url.starts_with('/') || (first != "HTTP/1.1" && first != "HTTP/1.0"))
    throw HttpRefusal{400};
  auto& headers = head.request.headers;
  while (!text.empty()) {
    auto value = TakeUntil(text, "\r\n");
    const std::string name(TakeUntil(value, ":"));
    if (name.empty() || name.find_first_of(" \t\n") != name.npos) throw HttpRefusal{400};
    // Of several the last one counts: proxies write theirs at the end.
    const auto [kept, isNew] = headers.insert_or_assign(name, std::string(Trimmed(value)));
    if (!isNew && kept == headers.find("Content-Length")) throw HttpRefusal{400};
  }
  if (headers.contains("Transfer-Encoding")) throw HttpRefusal{411};
  if (const auto length = headers.find("Content-Length"); length != headers.end())
    head.body = ReadLength(length->second);
  const auto wish = headers.find("Connection");
  head.staysOpen = first == "HTTP/1.1" && (wish == headers.end() || wish->second != "close");
  return head;
}
}
