#pragma once
#include "cloud/sdk/AnalyticsService.hpp"
#include "cloud/sdk/ConfigurationService.hpp"
#include "cloud/sdk/EngineAPIClient.hpp"
#include "cloud/sdk/PlayerDataService.hpp"
#include "cloud/sdk/TournamentsService.hpp"
#include "cloud/sdk/UserProperties.hpp"

namespace cribbage {
struct ZentoCloudSDKConfiguration {
  static constexpr auto FileName = "ZentoCloudSDKConfig";
  std::string ApplicationId;
  cribbage::ApiClientConfiguration ApiClientConfiguration;
  void Fields(Archive& a);
  static ZentoCloudSDKConfiguration GetConfigurationInstance();  // an empty one, and an error, without the file
};

// The maker's cloud service: remote variables, analytics events, player data.
class ZentoCloudSDKManager : public engine::RoutineOwner {
 public:
  static ZentoCloudSDKManager& Initialize(bool useDevEnvironment, bool isDevelopmentBuild);  // throws the second time
  static ZentoCloudSDKManager* SharedManager();                                              // null until then

  engine::Task<APIResponse<bool>> Login();
  bool IsLoggedIn() const { return isLoggedIn; }
  bool IsLoggingIn() const { return loginsUnderWay > 0; }
  bool IsUnreachable() const { return _apiClient.IsUnreachable(); }
  InstallationContext GetInstallationContext() const;
  const std::string& ApplicationId() const { return _configuration.ApplicationId; }
  std::string PlayerId() const { return UserProperties::UserId(); }  // of the last login, also an earlier run's

 private:
  ZentoCloudSDKManager(bool useDevEnvironment, bool isDevelopmentBuild);
  const bool _isDevEnvironment, _isDevelopmentBuild;
  const ZentoCloudSDKConfiguration _configuration;
  bool isLoggedIn = false;
  int loginsUnderWay = 0;
  BearerAuthenticator _requestAuthenticator;
  EngineAPIClient _apiClient;

 public:
  ZentoCloudSDK::TournamentsService Tournaments;
  PlayerDataService PlayerData;
  cribbage::ConfigurationService ConfigurationService;
  cribbage::AnalyticsService AnalyticsService;
};
}
