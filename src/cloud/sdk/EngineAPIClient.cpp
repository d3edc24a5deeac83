/*
 * Carries a call to the cloud service as an HTTP POST, repeats it where that is allowed, and turns
 * the reply into either an error or a value for the caller's reader. Send drives the loop: each
 * attempt gets a fresh request from PrepareRequest, and ExtractResponse judges what came back. An
 * empty optional at the end means that the reader has taken the result.
 */
#include "cloud/sdk/EngineAPIClient.hpp"

#include "app/SystemInfoManager.hpp"
#include "base/guid.hpp"
#include "base/log.hpp"
#include "base/secrets.hpp"
#include "base/type_name.hpp"

namespace cribbage {
void ApiClientConfiguration::Fields(Archive& a) {
  a("TimeoutSeconds", TimeoutSeconds), a("MaxRetries", MaxRetries), a("MaxDelayBetweenRetries", MaxDelayBetweenRetries);
}

engine::HttpRequest EngineAPIClient::PrepareRequest(const std::string& path, const std::string& body) const {
  auto headers = _requestAuthenticator.GetAuthenticationHeaders();
  headers["Content-Type"] = "application/json";
  return {.method = "POST",
          .url = BaseUri + path,
          .body = body,
          .headers = std::move(headers),
          .timeout = _configuration.TimeoutSeconds};
}

// What logs the installation in stays out of every line.
static std::string Loggable(std::string_view text) {
  // Text that parses is logged without its secrets and indented by two. The replace handler keeps
  // dump from throwing on bytes that aren't valid UTF-8.
  const auto json = ParseJson(text);
  return json ? WithoutSecrets(*json).dump(2, ' ', false, Json::error_handler_t::replace) : std::string(text);
}

// The strings come by value because a coroutine can outlive its caller's arguments.
engine::Task<std::optional<APIError>> EngineAPIClient::Send(std::string path, std::string body, bool safeToRetry,
                                                            Reader read) {
  // At least one attempt is made even if MaxRetries is 0 or less; with none, the loop would be
  // skipped and the empty error would pass for success.
  const int attempts = safeToRetry ? std::max(_configuration.MaxRetries, 1) : 1;
  // Made once, so that all attempts of a call share the id and differ in the retry number, which
  // starts at 0.
  const std::string requestId = NewGuid();
  std::optional<APIError> error;
  for (int n = 0; n < attempts; ++n) {
    auto request = PrepareRequest(path, body);
    request.headers[RequestIdHeaderName] = requestId;
    request.headers[RetryNumberHeaderName] = std::to_string(n);
    // Asked first, since Loggable parses and prints the whole body again.
    if (Log::Hears(LogKind::Info))
      LogInfo("[ZentoCloudAPIClient] Sending request to {}: {}", request.url, Loggable(body));
    const auto response = co_await engine::SendHttp(request);
    isUnreachable = response.outcome == engine::HttpOutcome::ConnectionError;
    error = ExtractResponse(request.url, response, read);
    if (error) error->HttpStatus = response.status;
    // A 4xx condemns the request itself, so repeating it is pointless. No reply, a 5xx, or an
    // error inside a 200 reply goes round again while attempts are left.
    if (!error || (response.status >= 400 && response.status < 500)) break;
    // The pause doubles up to the cap: with the default of 10 it is 1, 2, 4, 8, then 10 seconds.
    const double pause = std::min<double>(_configuration.MaxDelayBetweenRetries, std::ldexp(1, n));
    co_await engine::RealSeconds(pause);
  }
  co_return error;
}

std::optional<APIError> EngineAPIClient::ExtractResponse(const std::string& url, const engine::HttpResponse& response,
                                                         const Reader& read) const {
  // Status 0 stands for no HTTP reply at all, so there is no body to look at.
  if (response.status == 0) {
    LogError("Error communicating with the server: {}", response.error);
    return APIError{APIErrorCode::NetworkError,
                    fmt::format("{}. URL: {}. internetReachability: {}", Name(response.outcome), url,
                                Name(SystemInfoManager::CurrentReachability())),
                    response.error, nullptr};
  }
  // The reader runs inside this block too: a result of the wrong shape throws there and comes back
  // as InternalSDKError, named after the exception's type.
  try {
    Json envelope;
    // An empty body leaves the envelope null; it then holds neither member and ends as
    // UnexpectedResponseFormat.
    if (!response.body.empty()) envelope = JsonExtensions::FromJson<Json>(response.body);
    if (VerboseLogging && Log::Hears(LogKind::Info)) LogInfo("Response received: {}", Loggable(response.body));
    // A null member counts as absent, so {"error": null, "result": {}} is a success.
    const auto holds = [&](const char* name) { return envelope.contains(name) && !envelope[name].is_null(); };
    std::optional<APIError> error;
    // An error wins when both members are there, and the reader isn't called.
    if (holds("error"))
      error = JsonExtensions::FromValue<APIError>(envelope["error"]);
    else if (holds("result"))
      read(envelope["result"]);
    else
      error = APIError{
          APIErrorCode::UnexpectedResponseFormat, "UnexpectedResponseFormat",
          "Could not parse the APIResponse. Raw response body: " + Loggable(response.body) + " URL: " + url, nullptr};
    if (error) LogError("Error response received [{}]: {}", error->Name, JsonExtensions::ToJsonPretty(*error));
    return error;
  } catch (const std::exception& problem) {
    LogError("{}", problem.what());
    return APIError{APIErrorCode::InternalSDKError, TypeName(typeid(problem)), problem.what(), nullptr};
  }
}
}
