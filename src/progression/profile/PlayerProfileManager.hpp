#pragma once
#include "app/Service.hpp"
#include "app/records/PlayerProfileConfig.hpp"
#include "base/event.hpp"
#include "engine/signal.hpp"
#include "progression/profile/NewItemTrakingManager.hpp"
#include "progression/profile/PlayerProfile.hpp"
#include "progression/profile/PlayerProfileInputNameController.hpp"
#include "progression/profile/PlayerProfileOnBoardingController.hpp"
#include "progression/profile/PlayerProfilePortraitUpdate.hpp"
#include "progression/profile/PortraitDatabases.hpp"

namespace cribbage {
struct CatalogItem;

// The player's name and face, how both are changed, and what of the profile is switched on.
// All of it answers before the service has started, too.
class PlayerProfileManager : public IInitializableService {
 public:
  using ChangeNameResult = cribbage::ChangeNameResult;
  using NameHandler = std::function<void(ChangeNameResult)>;
  static constexpr auto CUSTOMIZATION_AVATAR_ITEM_TAG = "CustomizationAvatarItem",
                        CUSTOMIZATION_FRAME_ITEM_TAG = "CustomizationFrameItem",
                        PORTRAIT_USER_DATA_KEY = "playerPortraitData", NAME_CHANGED_FREE_FLAG = "pf:nameChangedFree",
                        ENTER_NAME_COUNT = "pf: enterRandonNAmeCount", ChangeNameItemId = "change.name";
  static constexpr size_t MinNameLength = 3, MaxNameLength = 14;

  engine::Task<> Initialize() override;
  static PlayerProfileManager* Instance();  // null before it has started

  static PlayerProfile CurrentPlayerProfile();
  static inline engine::Signal<> ProfileUpdated;  // the name or the face, also by another login

  static const PlayerProfileConfig& Config();
  static bool IsPlayerProfileEnabled() { return Config().PlayerProfileEnabled; }
  static const cribbage::HudConfig& HudConfig() { return Config().HudConfig; }
  static ProfileWindowTabState GetStateForTab(ProfileWindowTab tab);
  static int GetStatisticUnlockLevel(const std::string& statisticName);

  static const cribbage::AvatarDatabase& AvatarDatabase();
  static const cribbage::FrameDatabase& FrameDatabase();
  static bool IsAvatarCustomizationItem(const CatalogItem* catalogItem);
  static bool IsFrameCustomizationItem(const CatalogItem* catalogItem);

  static bool FreeNameChangeAvailable();
  static std::string GetRandomName();
  static std::string NameOfGuest(const std::string& player);  // the same on each device, and not his choice
  static int RendomNameShowDialogCount();
  static void SetRendomNameShowDialogCount(int count);
  static bool CanShowNameOnBoarding(OnBoardingPlace onBoardingPlace);
  static void SetOnBoardingComplete() { PlayerProfileOnBoardingController::SetOnBoardingComplete(); }

  // The handlers are called once, whatever happens.
  static void ChangeName(const std::string& newName, NameHandler handler, bool ignoreFreeChangeAvailability = false);
  static void ChangePortrait(const PlayerPortrait& newPortrait, std::function<void(bool success)> handler);

 private:
  static void RefreshPlayerProfile();
  void FollowLogins();
  void TakeNameOfLogin();
  engine::Routine SetNameAfterLogin();

  PlayerProfileOnBoardingController _playerProfileOnBoardingController;
  PlayerProfilePortraitUpdate _playerProfilePortraitUpdate;
  std::optional<NewItemTrakingManager> _newItemTrakingManager;
  Subscription playFabLogin, facebookLogin;
  bool namesAfterLogin = false;
};
}
