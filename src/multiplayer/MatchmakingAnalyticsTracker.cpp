#include "multiplayer/MatchmakingAnalyticsTracker.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "base/log.hpp"
#include "multiplayer/MultiplayerNotifications.hpp"

namespace cribbage {
MatchmakingAnalyticsTracker::MatchmakingAnalyticsTracker() {
  using Names = MultiplayerNotifications;
  NotificationManager::AddObserver(this, Names::FriendlyGamesLobbyButtonPressed,
                                   [this] { matchmakingStartTime = engine::TheClock().UtcNow(); });
  NotificationManager::AddObserver(this, Names::FriendlyGameStarted, [this] { Report("Success", "Human"); });
  NotificationManager::AddObserver(this, Names::FriendlyGamesMatchmakingFailed,
                                   [this](const Notification& notification) {
                                     const auto* reason = notification.Data<std::string>();
                                     Report("Fail", reason ? *reason : "");
                                   });
  NotificationManager::AddObserver(this, Notifications::FriendlyGamesMatchmakingAborted,
                                   [this] { Report("Abort", "Cancelled"); });
}

void MatchmakingAnalyticsTracker::Report(std::string_view outcome, const std::string& details) {
  if (!matchmakingStartTime) return LogInfo("Unknown _matchmakingStartTime. Apparently rematch. Not logging anything.");
  const auto passed = engine::TheClock().UtcNow() - *std::exchange(matchmakingStartTime, {});
  AnalyticsManager::LogExtendedMatchmakingOutcome(outcome, details, std::chrono::duration<double>(passed).count());
}
}
