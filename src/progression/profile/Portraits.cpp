#include "app/NotificationManager.hpp"
#include "app/PurchaseNotices.hpp"
#include "app/utils/Extensions.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabManager.hpp"
#include "offers/OfferDataExtractor.hpp"
#include "progression/profile/PlayerProfileManager.hpp"
#include "progression/profile/PlayerProfilePortraitUpdate.hpp"
#include "store/PurchaseManager.hpp"

// How the player's picture and its frame are changed.
namespace cribbage {
using Manager = PlayerProfileManager;

static bool IsLocked(const PlayerPortrait& portrait) {
  return Manager::AvatarDatabase().GetAvatar(portrait.AvatarId).Unlockable.IsLocked() ||
         Manager::FrameDatabase().GetFrame(portrait.FrameId).Unlockable.IsLocked();
}
void Manager::ChangePortrait(const PlayerPortrait& newPortrait, std::function<void(bool)> handler) {
  const auto refuse = [&](const char* reason) {
    LogError("Cannot update portrait. {}", reason);
    EventExtensions::SafeInvoke(handler, false);
  };
  if (IsLocked(newPortrait)) return refuse("Either Avatar or frame is locked (or both)");
  if (newPortrait == CurrentPlayerProfile().Portrait()) {
    LogInfo("New portrait is the same as the old one. Doing nothing...");
    return EventExtensions::SafeInvoke(handler, true);
  }
  if (!PlayFabManager::IsLoggedIn()) return refuse("Not logged in");
  const auto text = ToText(newPortrait, JsonForm{.names = true});
  PlayFabManager::SetUserData({{PORTRAIT_USER_DATA_KEY, text}}, [handler](bool written) {
    if (written) ProfileUpdated();
    EventExtensions::SafeInvoke(handler, written);
  });
}

static void Wear(const CatalogItem& bundle) {
  const auto portrait = Manager::CurrentPlayerProfile().Portrait();
  std::string avatar(Name(portrait.AvatarId)), frame(Name(portrait.FrameId));
  for (auto& id : bundle.Bundle->BundledItems) {
    const auto* item = PlayFabDataStore::GetItemFromDefaultCatalog(id);
    if (Manager::IsAvatarCustomizationItem(item)) avatar = item->DisplayName;
    if (Manager::IsFrameCustomizationItem(item)) frame = item->DisplayName;
  }
  Manager::ChangePortrait({avatar, frame}, [](bool changed) {
    if (!changed) LogError("Something went wrong. Please try again later.");
  });
}
PlayerProfilePortraitUpdate::PlayerProfilePortraitUpdate() {
  On(this, PurchaseCompleted, [](const CatalogItem& item) {
    if (!OfferDataExtractor::CheckForCustomizeCorrectFromCatalogItem(item)) return;
    // What was bought for money may not have reached the inventory yet.
    PlayFabManager::ReloadInventory([bundle = item](auto*, const std::string&) { Wear(bundle); });
  });
}
}
