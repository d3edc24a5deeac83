/*
 * Gives typed calls on top of a transport that knows only text and JSON. SendRequest serialises
 * the request, Send carries it, and Answer joins the error or the parsed result into one
 * APIResponse.
 */
#pragma once
#include "cloud/sdk/APIResponse.hpp"
#include "cloud/sdk/JsonExtensions.hpp"
#include "engine/task.hpp"

namespace cribbage {
// Calls to the maker's cloud service. They never fail: what went wrong is in the answer.
class IAPIClient {
 public:
  virtual ~IAPIClient() = default;

  // Not a coroutine itself: the body becomes text before this returns, so the caller's object may
  // go away while the call is under way.
  template <class Response, class Request>
  engine::Task<APIResponse<Response>> SendRequest(std::string path, const Request& body, bool safeToRetry) {
    // Shared by the reader, which fills it, and Answer, which empties it, as either may be the
    // last to need it.
    auto result = std::make_shared<std::optional<Response>>();
    auto sent = Send(std::move(path), JsonExtensions::ToJson(body), safeToRetry,
                     [result](const Json& json) { *result = JsonExtensions::FromValue<Response>(json); });
    return Answer<Response>(std::move(sent), std::move(result));
  }

 protected:
  using Reader = std::function<void(const Json& result)>;  // throws for a result of another shape
  // An implementation may return no error only after read has run without throwing, because Answer
  // then takes the value unchecked and value() throws on an empty one.
  virtual engine::Task<std::optional<APIError>> Send(std::string path, std::string body, bool safeToRetry,
                                                     Reader read) = 0;

 private:
  template <class Response>
  static engine::Task<APIResponse<Response>> Answer(engine::Task<std::optional<APIError>> sent,
                                                    std::shared_ptr<std::optional<Response>> result) {
    auto error = co_await sent;
    if (error) co_return APIResponse<Response>::ErrorResponse(std::move(*error));
    co_return APIResponse<Response>::Response(std::move(result->value()));
  }
};
}
