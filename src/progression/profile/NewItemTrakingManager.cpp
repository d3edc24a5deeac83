#include "progression/profile/NewItemTrakingManager.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PlayerData.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabManager.hpp"
#include "progression/badges/BreadcrumbController.hpp"
#include "progression/profile/PlayerProfileManager.hpp"

namespace cribbage {
namespace {
struct OwnNewItems {
  NewItemTrakingManager::Names names;
};
auto& MyNames() { return PlayerData::Of<OwnNewItems>().names; }

void Save() {
  PlayFabManager::SetUserData({{NewItemTrakingManager::NEW_ITEM_TRAKING_CATALOG, ToText(MyNames())}}, [](bool saved) {
    if (saved) ServiceLogCommand::Instance().AddLog("ProfileNewItems Synk Complete");
  });
}
void Change(const Notification& notification, bool isNew) {
  const auto* name = notification.Data<std::string>();
  if (!name) return;
  auto& names = MyNames();
  const auto at = std::ranges::find(names, *name);
  if ((at == names.end()) != isNew) return;
  isNew ? void(names.push_back(*name)) : void(names.erase(at));
  Save();
}
void OnPrizeBox(const Notification& notification) {
  const auto* id = notification.Data<std::string>();
  const auto* item = id ? PlayFabDataStore::GetItemFromDefaultCatalog(*id) : nullptr;
  if (PlayerProfileManager::IsAvatarCustomizationItem(item))
    NotificationManager::PostNotification({}, Notifications::NEW_AVATAR_ITEM_GRANTED, item->DisplayName);
  if (PlayerProfileManager::IsFrameCustomizationItem(item))
    NotificationManager::PostNotification({}, Notifications::NEW_FRAME_ITEM_GRANTED, item->DisplayName);
}
}

NewItemTrakingManager::NewItemTrakingManager() {
  NotificationManager::AddObserver(this, NewItemWasAddedFromPrizeBox, OnPrizeBox);
  for (auto granted : {Notifications::NEW_AVATAR_ITEM_GRANTED, Notifications::NEW_FRAME_ITEM_GRANTED})
    NotificationManager::AddObserver(this, granted, [](const Notification& n) { Change(n, true); });
  for (auto removed : {Notifications::NEW_AVATAR_ITEM_REMOVED, Notifications::NEW_FRAME_ITEM_REMOVED})
    NotificationManager::AddObserver(this, removed, [](const Notification& n) { Change(n, false); });
  Load();
}
const NewItemTrakingManager::Names& NewItemTrakingManager::NewPrifileItemList() { return MyNames(); }

// An avatar and a frame may share their name; the list doesn't tell which of the two it means.
static bool IsAvatar(const std::string& name) {
  AvatarId avatar{};
  FrameId frame{};
  if (!TryParse(name, avatar, avatar)) return false;
  return !TryParse(name, frame, frame) ||
         PlayerProfileManager::AvatarDatabase().GetAvatar(avatar).Unlockable.IsUnlocked();
}
// Badges outlive a restart; what was seen on another device meanwhile must lose its own.
static void ForgetBadges(const NewItemTrakingManager::Names& news, BredcrumbEventType type, const EnumNames& members) {
  for (auto& [name, number] : members.Members())
    if (std::ranges::find(news, name) == news.end() && BreadcrumbController::BreadcrumbAvailableByTypeAndId(type, name))
      BreadcrumbController::RemoveBreadcrumbValue(type, name);
}
void NewItemTrakingManager::Load() {
  const auto text = PlayFabManager::GetUserDataByKey(NEW_ITEM_TRAKING_CATALOG);
  if (!text || text->empty()) return;
  Names names;
  for (auto& problem : FromText(*text, names)) LogError("{}: {}", NEW_ITEM_TRAKING_CATALOG, problem);
  MyNames() = names;
  ForgetBadges(names, BredcrumbEventType::NewAvatarItem, NamesOf(AvatarId{}));
  ForgetBadges(names, BredcrumbEventType::NewFrameItem, NamesOf(FrameId{}));
  for (auto& name : names)  // the badges know only what they hear
    NotificationManager::PostNotification(
        {}, IsAvatar(name) ? Notifications::NEW_AVATAR_ITEM_GRANTED : Notifications::NEW_FRAME_ITEM_GRANTED, name);
}
}
