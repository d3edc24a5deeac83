#pragma once
#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "base/event.hpp"
#include "engine/photo.hpp"
#include "progression/social/FacebookRecords.hpp"
#include "services/social/facebook.hpp"

namespace cribbage {
ENUMERATION(FacebookManagerState, Started, Initializing, Initialized, SigningIn, LoadingUserData, Ready)

// The player on the social network: login, profile, picture. Which account belongs to it is AuthorizationManager's.
class FacebookManager : public IInitializableService {
 public:
  using ManagerState = FacebookManagerState;
  using UserProfile = FacebookUserProfile;
  using SigninHandler = std::function<void(const FacebookSigninResult&)>;
  using PictureHandler = std::function<void(const UserProfile& user, const engine::Photo& picture)>;
  using Permissions = std::vector<std::string>;
  static constexpr NotificationName UserStateUpdatedNotification{"FacebookUserStateUpdated"},
      UserLoginCompletedNotification{"FacebookUserStateUpdated"}, UserProfileLoaded{"UserProfileUpdated"},
      UserProfileUpdated{"fm:UserProfileUpdated"}, UserProfilePictureUpdated{"fm:UserProfilePictureUpdated"};
  static inline Event<const UserProfile&> OnLoginCompleted;

  engine::Task<> Initialize() override;
  static FacebookManager* SharedManager() { return sharedManager.Get(); }
  static ManagerState State() { return sharedManager ? sharedManager->currentState : ManagerState::Started; }
  static bool IsSignedIn() { return State() == ManagerState::Ready; }
  static bool IsSigningIn() { return State() == ManagerState::SigningIn; }
  static UserProfile CurrentUser();      // empty before it was loaded
  static engine::Photo ProfileSprite();  // none before it was loaded
  static std::string AccessToken() { return services::TheFacebook().AccessToken(); }

  static bool SignIn(SigninHandler handler);  // without asking; false, and no answer, when nobody has logged in here
  static void ShowLoginUI(SigninHandler handler);
  void StartLoginToFacebook(Permissions scope, SigninHandler handler);
  static void Signout();  // also while the profile is loading
  void RequestPermission(const std::string& permission, SigninHandler handler);
  void RequestPermissions(Permissions permissions, SigninHandler handler);
  bool HasPermissions(const Permissions& permissions) const;

  static void ShareScreenShot(const std::string& message, const engine::Photo& screenShot,
                              std::function<void(bool)> handler);
  void LoadPicture(const UserProfile& user, PictureHandler block);
  static std::string GetPictureURL(const std::string& facebookID, std::optional<int> width = {},
                                   std::optional<int> height = {}, const std::string& type = {});
  // The picture behind such a query; none when there is no such user, or no way to him.
  static engine::Task<engine::Photo> DownloadPicture(std::string query);
  // Held back until the network's service is initialised.
  static void LogAppEvent(const std::string& eventName, std::optional<float> valueToSum, const Json& parameters);

 private:
  void SetCurrentState(ManagerState state);
  engine::Task<> InitializeNetwork();
  engine::Task<FacebookSigninResult> LogIn(Permissions scope);
  engine::Task<FacebookSigninResult> AskNetwork(Permissions scope);
  engine::Task<FacebookSigninResult> WaitForSignin();
  engine::Task<FacebookSigninResult> LoadUserData();
  engine::Task<> LoadOwnPicture(UserProfile user);

  static inline engine::Ref<FacebookManager> sharedManager;
  ManagerState currentState = ManagerState::Started;
  std::optional<UserProfile> loggedInUser;
  engine::Photo loggedInUserProfileImage;
  std::map<std::string, engine::Photo> imageCache;  // by their queries
  int logins = 0;                                   // what an earlier one still loads is dropped
};
}
