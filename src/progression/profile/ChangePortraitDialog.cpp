#include "progression/profile/ChangePortraitDialog.hpp"

#include "app/NotificationManager.hpp"
#include "app/PlayerData.hpp"
#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "engine/world.hpp"
#include "progression/profile/PlayerPortraitItem.hpp"
#include "progression/profile/PlayerProfileManager.hpp"
#include "progression/social/FacebookManager.hpp"
#include "ui/ErrorCanvas.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
REGISTER(ChangePortraitDialog)
SCREEN(portrait, "avatars to choose; portrait:frames") {
  ChangePortraitDialog::Show();
  if (word == "frames") engine::TheWorld().FindFirst<ChangePortraitDialog>()->frameTabButton->SetButtonActive(true);
}

void ChangePortraitDialog::Show() {
  LoadView<ChangePortraitDialog>(AssetTypeConfig::PlayerProfile, PlayerProfileAssetId::ChangePortraitDialog);
}

// The list doesn't say what is an avatar: each name counts for every member whose name is part of it.
template <class Definition>
static int CountNew(const std::vector<Definition>& definitions) {
  const auto isSame = [](char a, char b) { return std::tolower(uint8_t(a)) == std::tolower(uint8_t(b)); };
  int count = 0;
  for (auto& name : NewItemTrakingManager::NewPrifileItemList())
    for (auto& definition : definitions) count += !std::ranges::search(name, Name(definition.Id()), isSame).empty();
  return count;
}

void ChangePortraitDialog::Created() {
  PresentableCanvas::Created();
  close->clicked = [this] { CloseDialog(); };
  applyButton->clicked = [this] { Apply(); };
  NotificationManager::AddObserver(this, PlayerData::ReplacedNotification, &ChangePortraitDialog::CloseDialog);
  // The page first: what is made on an open one counts as seen.
  const int avatars = CountNew(PlayerProfileManager::AvatarDatabase().AllAvatars()),
            frames = CountNew(PlayerProfileManager::FrameDatabase().AllFrames());
  (frames > avatars ? frameTabButton : avatarTabButton)->SetButtonActive(true);
  AddItems();
  Choose(PlayerProfileManager::CurrentPlayerProfile().Portrait());
  for (auto& tab : {avatarTabButton, frameTabButton}) tab->InitializeButton([this] { StartRoutine(RevealItem()); });
  StartRoutine(RevealItem());
}
// What is still to be won shows what it is worth playing for.
template <class Definition>
static void AddLocked(const std::vector<Definition>& all, std::string Definition::*art, const engine::View& view,
                      Object& sheet) {
  for (auto& one : all)
    if (one.Unlockable.IsLocked())
      engine::Make(view.name, sheet).Find("Image")->template Get<Picture>()->art.name = one.*art;
}
void ChangePortraitDialog::AddItems() {
  for (auto& avatar : PlayerProfileManager::AvatarDatabase().UnlockedAvatars())
    engine::Make<PlayerPortraitItem>(playerPortraitAvatarItem.name, *avatarTransform)
        .SetupPortraitAvatarItemData(avatar, [this](AvatarId id) {
          Choose({id, chosen.FrameId});
        });
  for (auto& frame : PlayerProfileManager::FrameDatabase().UnlockedFrames())
    engine::Make<PlayerPortraitItem>(playerPortraitFrameItem.name, *frameTransform)
        .SetupPortraitFrameItemData(frame, [this](FrameId id) {
          Choose({chosen.AvatarId, id});
        });
  AddLocked(PlayerProfileManager::AvatarDatabase().AllAvatars(), &AvatarDefinition::DefaultSprite, lockedItem,
            *avatarTransform);
  AddLocked(PlayerProfileManager::FrameDatabase().AllFrames(), &FrameDefinition::Sprite, lockedItem, *frameTransform);
}
// What is new, else what is chosen: it may stand further down.
engine::Routine ChangePortraitDialog::RevealItem() {
  co_await engine::NextFrame();  // now each has its place
  const PlayerPortraitItem* revealed = nullptr;
  for (auto* item : Owner().GetAllInChildren<PlayerPortraitItem>()) {
    const bool isNew = std::ranges::count(NewItemTrakingManager::NewPrifileItemList(), item->ItemId);
    if (isNew || item->chosen->ActiveSelf()) revealed = item;
    if (isNew) break;
  }
  if (revealed) revealed->Owner().GetInParents<Scroll>()->Reveal(revealed->Owner());
}
void ChangePortraitDialog::Choose(PlayerPortrait portrait) {
  chosen = portrait;
  avatarPanel->SetAvatarData(chosen, FacebookManager::CurrentUser().id);
  for (auto* item : Owner().GetAllInChildren<PlayerPortraitItem>(true)) item->ShowChosen(chosen);
}
void ChangePortraitDialog::Apply() {
  const auto overlay = ActivityOverlay::Show();
  PlayerProfileManager::ChangePortrait(chosen, [self = Ref(*this), overlay](bool success) {
    if (overlay) overlay->Dismiss();
    if (!success) ErrorCanvas::Show("Something went wrong. Please try again later.");
    if (success && self) self->CloseDialog();
  });
}
}
