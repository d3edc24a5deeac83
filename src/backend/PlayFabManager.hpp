#pragma once
#include "app/ComponentManager.hpp"
#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "backend/PlayFabBundles.hpp"
#include "backend/PlayFabCatalog.hpp"
#include "backend/PlayFabCurrencies.hpp"
#include "backend/PlayFabFeatureScripts.hpp"
#include "backend/PlayFabInventory.hpp"
#include "backend/PlayFabOffers.hpp"
#include "backend/PlayFabProgress.hpp"
#include "backend/PlayFabPurchases.hpp"
#include "backend/PlayFabScripts.hpp"
#include "backend/PlayFabStatistics.hpp"
#include "backend/PlayFabStores.hpp"
#include "backend/PlayFabSync.hpp"
#include "backend/PlayFabUserData.hpp"
#include "base/event.hpp"

namespace cribbage {
struct TitleData;
ENUMERATION(PlayFabState, Initializing, LoggingIn, LoggedIn, Syncing, Idle)

// The player's account on the back end: here the login, in the headers above what can be done with it.
class PlayFabManager : public IInitializableService,
                       public IUpdatableService,
                       public PlayFabScripts,
                       public PlayFabUserData,
                       public PlayFabStatistics,
                       public PlayFabProgress,
                       public PlayFabCurrencies,
                       public PlayFabCatalog,
                       public PlayFabInventory,
                       public PlayFabStores,
                       public PlayFabPurchases,
                       public PlayFabOffers,
                       public PlayFabFeatureScripts,
                       public PlayFabBundles,
                       public PlayFabSync {
 public:
  static constexpr NotificationName LoginNotification{"playfabLogin"}, StateChangedNotification{"pfm:stateChanged"},
      CurrencyUpdatedNotification{"pfm:currencyUpdated"}, CurrencySpentNotification{"pfm:currencySpent"},
      LeagueUpdatedNotification{"pfm:leagueUpdated"}, OfferConsumedNotification{"pfm:itemdInstanceConsumed"},
      InventoryUpdatedNotification{"pfm:inventoryUpdated"}, SyncCompletedNotification{"pfm:syncCompleted"},
      TitleDataUpdatedNotification{"PlayFabManager.TitleDataUpdated"}, OnClientLoginNotification{"pfm:onClientLogin"};
  static constexpr auto DEFAULT_CATALOG_VERSION_ID = "v1.3.0";
  using State = PlayFabState;
  using PlayFabSync::UpdateUserData;
  using PlayFabUserData::UpdateUserData;
  using SigninHandler = std::function<void(const PlayFabSigninResult&)>;

  engine::Task<> Initialize() override;
  void Update() override;

  static bool IsLoggedIn();
  static bool IsSafeToMakeRequest() { return IsLoggedIn(); }
  static bool IsClientLoggedIn();  // of the service's client; the account may still be loading
  static bool IsNewAccount();
  static void LinkedToAlreadyCreatedAccount();
  static void UpdateCurrentState(State state);
  static std::string DefaultTitleId();
  static std::string PlayFabId();  // empty before the first login
  static void SetPlayFabId(const std::string& id);
  static const std::optional<PlayerProfileModel>& PlayerProfile();
  static const cribbage::TitleData& TitleData();
  // Raised once, when a login has brought the player's data; its subscribers are gone then.
  static inline Event<> onLogin;

  static WaitForPlayFabCompletion Signin();
  static void Login(SigninHandler handler);
  static void LoginWithCustomID(const std::string& titleId, bool createAccount, const std::string& customId,
                                SigninHandler handler);
  static void ReloginLoginWithCustomID(const std::string& customId, bool createAccount, SigninHandler handler);
  static GetPlayerCombinedInfoRequestParams StandardInfoRequestParams();

  // Identities: these only ask the service; whoever calls them follows up.
  template <class T>
  using OnResult = std::function<void(const T&)>;
  using OnError = std::function<void(const PlayFabError&)>;
  using InfoRequest = GetPlayerCombinedInfoRequestParams;
  static void LoginWithFacebookID(const std::string& accessToken, const InfoRequest& infoRequestParameters,
                                  OnResult<LoginResult> resultCallback, OnError errorCallback);
  static void LoginWithApple(const std::string& identityToken, const InfoRequest& infoRequestParameters,
                             OnResult<LoginResult> resultCallback, OnError errorCallback);
  static void LinkCustomID(const std::string& customId, OnResult<EmptyResult> resultCallback, OnError errorCallback);
  static void LinkFacebookID(const std::string& accessToken, bool forceLink, OnResult<EmptyResult> resultCallback,
                             OnError errorCallback);
  static void LinkApple(const std::string& identityToken, bool forceLink, OnResult<EmptyResult> resultCallback,
                        OnError errorCallback);
  static void UnlinkCustomID(const std::string& customId, OnResult<EmptyResult> resultCallback, OnError errorCallback);
  static void UnlinkFacebookAccount(OnResult<EmptyResult> resultCallback, OnError errorCallback);
  static void UnlinkApple(OnResult<EmptyResult> resultCallback, OnError errorCallback);
  static void GetAccountInfo(OnResult<GetAccountInfoResult> resultCallback, OnError errorCallback);

  static bool HasLoggedInWithFacebook();
  static void SetHasLoggedInWithFacebook(bool value);
  static void ClearFacebookLogin() { SetHasLoggedInWithFacebook(false); }
  static bool HasLoginIdentifier();
  static bool CanAutoLogin() { return HasLoggedInWithFacebook() || HasLoginIdentifier(); }
  static std::string LoginIdentifier();
  static void SetLoginIdentifier(const std::optional<std::string>& value);
  static void ResetLoginIdentifier();
};
}
