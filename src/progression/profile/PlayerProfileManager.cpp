#include "progression/profile/PlayerProfileManager.hpp"

#include "app/AppController.hpp"
#include "app/AppManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/records/TitleData.hpp"
#include "backend/AuthorizationManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "engine/preferences.hpp"
#include "progression/LevelManager.hpp"
#include "progression/social/FacebookManager.hpp"

namespace cribbage {
static PlayerProfileManager* sharedManager;
PlayerProfileManager* PlayerProfileManager::Instance() { return sharedManager; }

PlayerProgress PlayerProgress::CurrentPlayerProgress() {
  return {LevelManager::level(), int(LevelManager::awardedXP()), LevelManager::xpThreshold()};
}

engine::Task<> PlayerProfileManager::Initialize() {
  if (!sharedManager) sharedManager = this;
  _newItemTrakingManager.emplace();
  FollowLogins();
  facebookLogin = FacebookManager::OnLoginCompleted.Subscribe([this](auto&) {
    SetOnBoardingComplete();
    TakeNameOfLogin();
  });
  NotificationManager::AddObserver(this, AuthorizationManager::UPDATE_ACCOUNT_INFO, [this] {
    LogInfo("[PlayerProfileManager] OnAccountInfoUpdated");
    TakeNameOfLogin();
  });
  if (FacebookManager::IsSignedIn()) TakeNameOfLogin();
  RefreshPlayerProfile();
  return engine::Finished();
}
// Those who wait for a login are dropped after it.
void PlayerProfileManager::FollowLogins() {
  playFabLogin = PlayFabManager::onLogin.Subscribe([this] {
    FollowLogins();
    NewItemTrakingManager::Load();
    RefreshPlayerProfile();
  });
}

// An unreadable one is the first of all.
static PlayerPortrait ReadPortrait(bool tells) {
  PlayerPortrait portrait;
  const auto text = PlayFabManager::GetUserDataByKey(PlayerProfileManager::PORTRAIT_USER_DATA_KEY);
  if (!text) return portrait;
  const auto problems = FromText(*text, portrait);
  if (tells && !problems.empty()) LogError("the player's portrait: {}", problems.front());
  return problems.empty() ? portrait : PlayerPortrait();
}
void PlayerProfileManager::RefreshPlayerProfile() {
  ReadPortrait(true);
  ProfileUpdated();
}
PlayerProfile PlayerProfileManager::CurrentPlayerProfile() {
  const auto& account = PlayFabManager::PlayerProfile();
  return {account ? account->DisplayName : "", ReadPortrait(false)};
}

// Only an entry that was found is kept: it may come with the first login.
const PlayerProfileConfig& PlayerProfileManager::Config() {
  static std::optional<PlayerProfileConfig> resolved;
  if (resolved && !AppController::IsDebug()) return *resolved;
  const auto& configs = *PlayFabManager::TitleData().playerProfileConfigs;
  const auto found = configs.find(VariableManager::GetVariable(ABTestPredefinedVariable::PlayerProfileConfigId, ""));
  if (found != configs.end()) return resolved.emplace(found->second);
  static const PlayerProfileConfig allOff;
  return allOff;
}
ProfileWindowTabState PlayerProfileManager::GetStateForTab(ProfileWindowTab tab) {
  const auto& tabs = Config().TabsConfig;
  const auto found = tabs.find(tab);
  return found == tabs.end() ? ProfileWindowTabState::Hidden : found->second;
}
int PlayerProfileManager::GetStatisticUnlockLevel(const std::string& statisticName) {
  const auto& levels = Config().StatisticsUnlockLevel;
  const auto found = levels.find(statisticName);
  return found == levels.end() ? 1 : found->second;
}

const AvatarDatabase& PlayerProfileManager::AvatarDatabase() {
  return *AppManager::GetAssetByName<cribbage::AvatarDatabase>(AssetTypeConfig::AvatarDatabase);
}
const FrameDatabase& PlayerProfileManager::FrameDatabase() {
  return *AppManager::GetAssetByName<cribbage::FrameDatabase>(AssetTypeConfig::FrameDatabase);
}
bool PlayerProfileManager::IsAvatarCustomizationItem(const CatalogItem* catalogItem) {
  return catalogItem && catalogItem->HasTag(CUSTOMIZATION_AVATAR_ITEM_TAG);
}
bool PlayerProfileManager::IsFrameCustomizationItem(const CatalogItem* catalogItem) {
  return catalogItem && catalogItem->HasTag(CUSTOMIZATION_FRAME_ITEM_TAG);
}

int PlayerProfileManager::RendomNameShowDialogCount() { return engine::Preferences::Int(ENTER_NAME_COUNT); }
void PlayerProfileManager::SetRendomNameShowDialogCount(int count) {
  engine::Preferences::Set(ENTER_NAME_COUNT, count);
}
bool PlayerProfileManager::CanShowNameOnBoarding(OnBoardingPlace place) {
  return sharedManager && sharedManager->_playerProfileOnBoardingController.CanShowOBordingProfileInPlace(place);
}
}
