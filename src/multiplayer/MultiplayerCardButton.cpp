#include "multiplayer/MultiplayerCardButton.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/NotificationManager.hpp"
#include "cloud/variables/Experiments.hpp"
#include "multiplayer/MultiplayerEconomyManager.hpp"
#include "multiplayer/MultiplayerNotifications.hpp"
#include "multiplayer/PlayWithFriendsDialog.hpp"
#include "services/analytics/apps_flyer.hpp"

namespace cribbage {
REGISTER(MultiplayerCardButton)
REGISTER(PrivateRoomsBetaBannerDestroyer)

void PrivateRoomsBetaBannerDestroyer::FirstFrame() {
  if (!ABTestPrivateRoom::IsPrivateRoomBetaBannerEnabled()) Owner().Destroy();
}

void MultiplayerCardButton::Created() {
  anyone->clicked = [this] { PlayWithAnyone(); };
  friends->clicked = [] { ShowLegacyMatchmakingDialog(); };
  invited = services::TheAppsFlyer().deepLinkReceived.Subscribe([](const Json&) { ShowLegacyMatchmakingDialog(); });
  FriendlyGameEntry::PrepareRelay();
  MultiplayerEconomyManager::GetGamePrice(
      [self = Ref(*this)](std::optional<int64_t> price) {
        if (self) self->priceLabel->text = price ? std::to_string(*price) : "";
      },
      true);
}
void MultiplayerCardButton::PlayWithAnyone() {
  AnalyticsManager::Log_uiInteraction("button", "lobby", "click", "FriendlyGames");
  NotificationManager::PostNotification(MultiplayerNotifications::FriendlyGamesLobbyButtonPressed);
  entry.Enter(FriendlyGameEntry::Way::Anyone);
}
void MultiplayerCardButton::ShowLegacyMatchmakingDialog() { PlayWithFriendsDialog::Show({}); }
}
