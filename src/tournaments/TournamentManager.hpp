#pragma once
#include "app/Service.hpp"

namespace engine {
class Object;
}
namespace cribbage {
class GameBoard;

struct TournamentPlayerData {
  int place = 0, score = 0;
  std::string crownsSeason;
};
struct CrownsConfigData {
  int CrownPointsReward(int) const { return 0; }
  int GetCrownCountByPoints(int) const { return -1; }  // below the first
};

// FIXME: no tournaments yet.
class TournamentManager : public ReadyService {
 public:
  static const CrownsConfigData* CrownsData() { return nullptr; }  // null: this one is without crowns
  static int CrownPoints() { return 0; }
  static int GetTotalEarnedCrownsInSeason() { return 0; }
  static bool TurnamentEnabled() { return false; }
  static bool IsJoinedToTournament() { return false; }
  static int LastAddedScoreInTournmanet() { return 0; }
  static int PlayerScoreInTournmanet() { return 0; }
};
struct SeasonConfig {
  std::string Id;
};
struct TournamentSeason {
  static std::vector<SeasonConfig> GetSeasonsConfig() { return {}; }
  static std::optional<int> GetLastSeasonCrownPoint(const std::string&) { return {}; }  // none: not known
};
struct LeaderboardGameOverAnimationPanel {
  static void ShowLeaderboardAnimation(GameBoard&, engine::Object&) {}
};
struct LeaderboardInfoDialog {
  static bool IsShown() { return false; }
};
}
