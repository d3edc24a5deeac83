/*
 * Declares the HTTP implementation of IAPIClient together with its timeout and retry settings.
 * Callers use SendRequest of the base class, which reaches the private Send here; the settings are
 * copied at construction and stay fixed.
 */
#pragma once
#include "cloud/sdk/IAPIClient.hpp"
#include "cloud/sdk/RequestAuthenticator.hpp"

namespace cribbage {
struct ApiClientConfiguration {
  double TimeoutSeconds = 30;       // of each attempt
  int MaxRetries = 5;               // attempts in all, for calls that may be repeated
  int MaxDelayBetweenRetries = 10;  // seconds
  // The strings in the archive calls are the keys of the configuration file, so renaming one loses
  // the configured value and leaves the default.
  void Fields(Archive& a);
};

class EngineAPIClient : public IAPIClient, public engine::RoutineOwner {
 public:
  static constexpr auto RequestIdHeaderName = "x-zentocloud-request-id";
  static constexpr auto RetryNumberHeaderName = "x-zentocloud-retry-n";
  EngineAPIClient(const IRequestAuthenticator& authenticator, std::string baseUri, bool verboseLogging,
                  const ApiClientConfiguration& configuration)
      : VerboseLogging(verboseLogging),
        BaseUri(std::move(baseUri)),
        _requestAuthenticator(authenticator),
        _configuration(configuration) {}
  const bool VerboseLogging;
  const std::string BaseUri;
  // Follows single attempts, not calls: a later attempt that ends in anything but a connection
  // error clears it.
  bool IsUnreachable() const { return isUnreachable; }  // the last attempt found nobody

 private:
  engine::Task<std::optional<APIError>> Send(std::string path, std::string body, bool safeToRetry,
                                             Reader read) override;
  engine::HttpRequest PrepareRequest(const std::string& path, const std::string& body) const;
  std::optional<APIError> ExtractResponse(const std::string& url, const engine::HttpResponse& response,
                                          const Reader& read) const;

  // Held by reference and asked at each attempt, so a new token takes effect without a new client.
  // The authenticator has to outlive this object.
  const IRequestAuthenticator& _requestAuthenticator;
  const ApiClientConfiguration _configuration;
  bool isUnreachable = false;
};
}
