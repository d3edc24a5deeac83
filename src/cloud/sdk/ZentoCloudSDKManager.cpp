/*
 * Sets up the parts of the cloud SDK around one API client and logs the installation in.
 * Initialize creates the single manager, whose constructor reads the configuration and hands the
 * client to each service. Login then spreads its reply: the token to the authenticator, the player
 * id to the preferences, and configuration and profile to their services.
 */
#include "cloud/sdk/ZentoCloudSDKManager.hpp"

#include "app/AppSettings.hpp"
#include "app/assets/GameAssetData.hpp"
#include "services/cloud_service.hpp"

namespace cribbage {
void ZentoCloudSDKConfiguration::Fields(Archive& a) {
  a("ApplicationId", ApplicationId), a("ApiClientConfiguration", ApiClientConfiguration);
}
ZentoCloudSDKConfiguration ZentoCloudSDKConfiguration::GetConfigurationInstance() {
  ZentoCloudSDKConfiguration configuration;
  // Fields that can't be read are reported in the list and don't throw, so the caller gets a
  // configuration either way.
  const auto problems = FromJson(GameAssetDataHolder::ReadConfiguration(FileName), configuration);
  // A missing application id counts as a failure even if the file itself was read without
  // problems.
  if (configuration.ApplicationId.empty() || !problems.empty())
    LogError("Could not load ZentoCloudSDKConfiguration instance. Will attempt to continue with empty config");
  return configuration;
}

struct LoginRequest {
  std::string ApplicationId, InstallationId;
  // Qualified because the member bears the name of its type.
  cribbage::InstallationContext InstallationContext;
  std::map<std::string, std::string> VariableHashes;
  void Fields(Archive& a) {
    a("applicationId", ApplicationId), a("installationId", InstallationId);
    a("installationContext", InstallationContext), a("variableHashes", VariableHashes);
  }
};
struct LoginResponse {
  std::string Token, PlayerId;
  ClientConfigurationResponse Configuration;
  ZentoCloudSDK::PlayerProfile PlayerData;
  void Fields(Archive& a) {
    a("token", Token), a("playerId", PlayerId), a("configuration", Configuration), a("playerData", PlayerData);
  }
};

static std::string BaseUriOf(bool isDevEnvironment) {
  const auto address = AppSettings::Text(isDevEnvironment ? "cloudServiceDev" : "cloudServiceLive");
  // Paths are appended directly: the login ends up at the address plus /client/v2/login. A
  // configured address therefore needs no slash at its end.
  return (address == "local" ? services::LocalCloud().Address() : address) + "/client/";
}

// Null until Initialize has run, so callers of SharedManager that may come earlier have to check.
// The manager isn't deleted here and lives as long as the process.
static ZentoCloudSDKManager* sharedManager;
ZentoCloudSDKManager* ZentoCloudSDKManager::SharedManager() { return sharedManager; }
ZentoCloudSDKManager& ZentoCloudSDKManager::Initialize(bool useDevEnvironment, bool isDevelopmentBuild) {
  if (sharedManager) throw std::logic_error("ZentoCloudSDKManager.Initialize is only supposed to be called once");
  return *(sharedManager = new ZentoCloudSDKManager(useDevEnvironment, isDevelopmentBuild));
}
// Members are built in the order of their declaration in the class, whatever the order here.
// _configuration has to be declared before _apiClient, whose initialiser reads it.
ZentoCloudSDKManager::ZentoCloudSDKManager(bool useDevEnvironment, bool isDevelopmentBuild)
    : _isDevEnvironment(useDevEnvironment),
      _isDevelopmentBuild(isDevelopmentBuild),
      _configuration(ZentoCloudSDKConfiguration::GetConfigurationInstance()),
      _apiClient(_requestAuthenticator, BaseUriOf(useDevEnvironment), isDevelopmentBuild,
                 _configuration.ApiClientConfiguration),
      Tournaments(_apiClient),
      PlayerData(_apiClient),
      ConfigurationService(_apiClient),
      AnalyticsService(_apiClient) {}

InstallationContext ZentoCloudSDKManager::GetInstallationContext() const {
  // Either a development environment or a development build is enough to mark the installation as
  // debug.
  return InstallationContext::Current(_isDevEnvironment || _isDevelopmentBuild);
}

engine::Task<APIResponse<bool>> ZentoCloudSDKManager::Login() {
  ++loginsUnderWay;
  // Counts down on each way out, early returns and exceptions included. A shared_ptr runs its
  // deleter even for a null pointer, which a unique_ptr wouldn't.
  const std::shared_ptr<void> done(nullptr, [this](void*) { --loginsUnderWay; });
  // Has to come before the request is built, which includes the hashes of the saved configuration.
  co_await ConfigurationService.WaitUntilReady();
  const LoginRequest request{ApplicationId(), UserProperties::InstallationId(), GetInstallationContext(),
                             ConfigurationService.GetSavedVariableHashes()};
  // Marked as repeatable, so a failed attempt is tried again within the limits of the
  // configuration.
  const auto reply = co_await _apiClient.SendRequest<LoginResponse>("v2/login", request, true);
  if (reply.Error) co_return APIResponse<bool>::ErrorResponse(*reply.Error);
  // Checked before anything is stored, so a useless reply leaves an earlier token, id and profile
  // as they were.
  if (reply.Result->Token.empty())
    co_return APIResponse<bool>::ErrorResponse(
        {APIErrorCode::UnexpectedResponseFormat, "UnexpectedResponseFormat", "The login brought no token", nullptr});
  // Nothing below waits, so other routines on this thread don't see a half-finished login.
  // Requests prepared from now on carry the new token.
  _requestAuthenticator.Token = reply.Result->Token;
  UserProperties::SetUserId(reply.Result->PlayerId);
  ConfigurationService.UpdateSavedConfiguration(reply.Result->Configuration);
  PlayerData.PlayerProfile = reply.Result->PlayerData;
  isLoggedIn = true;
  co_return APIResponse<bool>::Response(true);
}
}
