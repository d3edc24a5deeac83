#include "goals/achievements/TrackingStrategy.hpp"
#include "tournaments/TournamentManager.hpp"

// What counts tournaments and their crowns.
namespace cribbage {
STRATEGY(TournamentPointsEarned, TournamentPointsEarnedProgressTrackingStrategy, TrackingStrategy) {
  Count<int>(TournamentNotifications::TOURNAMENT_SCORE_CHANGED, [](int added) { return added; });
}

// Without a limit no place is good enough.
static auto IsAmongTheTop(const Json& parameters) {
  const auto limit = parameters.value("RankLimit", 0);
  return [limit](const TournamentPlayerData& entry) { return entry.place <= limit; };
}
STRATEGY(TournamentTop, TournamentTopProgressTrackingStrategy, TrackingStrategy) {
  Count<TournamentPlayerData>(TournamentNotifications::TOURNAMENT_OUT, IsAmongTheTop(parameters));
}
STRATEGY(TournamentTopStreak, TournamentTopStreakProgressTrackingStrategy, TrackingStrategy) {
  Hear<TournamentPlayerData>(
      TournamentNotifications::TOURNAMENT_OUT,
      [this, isTop = IsAmongTheTop(parameters)](auto& entry) { Change(isTop(entry) ? value + 1 : 0); });
}

// Keeps which crowns were there before.
class CrownsSinceStrategy : public TrackingStrategy {
 public:
  Json StateForSerialization() const final { return {{"trackingState", value}, {"trackingStateData", before}}; }

 protected:
  void Restore(const Json& state) final {
    value = state.value("trackingState", 0);
    before = state.value("trackingStateData", before);
  }
  int before = TournamentManager::GetTotalEarnedCrownsInSeason();
};
STRATEGY(EarnCrowns, EarnCrownsProgressTrackingStrategy, CrownsSinceStrategy) {
  Hear<TournamentPlayerData>(TournamentNotifications::TOURNAMENT_OUT, [this](auto&) {
    Change(std::min(TournamentManager::GetTotalEarnedCrownsInSeason() - before, TargetValue()));
  });
}

static int CrownsNow() {
  const auto* crowns = TournamentManager::CrownsData();
  return crowns ? std::max(crowns->GetCrownCountByPoints(TournamentManager::CrownPoints()), 0) : 0;
}
// Follows the crowns of the season, downwards too.
class CrownsNowStrategy : public TrackingStrategy {
 public:
  Json StateForSerialization() const final { return ToJson(DatedCount{value, season}); }

 protected:
  CrownsNowStrategy() { value = CrownsNow(); }
  void Restore(const Json& state) final {
    DatedCount saved;
    FromJson(state, saved);
    value = saved.trackingState, season = saved.trackingStateData;
  }
  std::string season;
};
STRATEGY(EarnCrownsCurrentSeason, EarnCrownsCurrentProgressTrackingStrategy, CrownsNowStrategy) {
  Hear<TournamentPlayerData>(TournamentNotifications::TOURNAMENT_OUT, [this](auto& entry) {
    season = entry.crownsSeason;
    Change(std::min(CrownsNow(), TargetValue()));
  });
  NotificationManager::AddObserver(this, TournamentNotifications::TOURNAMENT_DATA_WAS_UPDATED, [this] {
    if (!TournamentManager::CrownsData() || !TournamentManager::IsPlayerHasData()) return;
    season = TournamentManager::TournamentJoinedSeason();
    value = std::min(CrownsNow(), TargetValue());
  });
}
}
