#include "app/NotificationManager.hpp"
#include "app/SystemInfoManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "progression/LevelManager.hpp"
#include "progression/profile/ChangePortraitDialog.hpp"
#include "progression/profile/NameDialogs.hpp"
#include "progression/profile/PlainName.hpp"
#include "progression/profile/PlayerProfileDialog.hpp"
#include "progression/profile/PlayerProfileInfo.hpp"
#include "progression/profile/PlayerProfileManager.hpp"

namespace cribbage {
// Who the player is: face, name, number and level, and the ways to change them.
class PlayerProfileInfoPanel : public PlayerProfileInfo {
 public:
  Ref<Tap> avaterEditButton, nameEditButton, copyToClibBoardPfIDButton;
  Ref<Label> playerName, playerPlayFabId, levelText;
  Ref<PlayerProfileAvatarPanel> playerInfoAvatarPanel;
  FIELDS(PlayerProfileInfo, avaterEditButton, nameEditButton, copyToClibBoardPfIDButton, playerName, playerPlayFabId,
         levelText, playerInfoAvatarPanel)

 private:
  void Created() override {
    avaterEditButton->clicked = [this] { AvatarEditButtonPress(); };
    nameEditButton->clicked = [] { NameEditButtonPress(); };
    copyToClibBoardPfIDButton->clicked = [] { SystemInfoManager::SetClipboardContents(PlayFabManager::PlayFabId()); };
    PlayerProfileManager::ProfileUpdated.Add(*this, [this] { ShowProfile(); });
  }
  void Initialize() override {
    playerPlayFabId->text = PlayFabManager::PlayFabId();
    levelText->text = fmt::format("Level {}", LevelManager::level());
    ShowProfile();
  }
  void ShowProfile() {
    playerName->text = PlainName(PlayerProfileManager::CurrentPlayerProfile().Name());
    playerInfoAvatarPanel->ShowCurrentPlayer();
  }
  void AvatarEditButtonPress() {
    NotificationManager::PostNotification(this, PlayerProfileDialog::FinishStep);
    ChangePortraitDialog::Show();
  }
  static void NameEditButtonPress() { ChangeNameDialog::Show(PlayerProfileManager::FreeNameChangeAvailable()); }
};
REGISTER(PlayerProfileInfoPanel)
}
