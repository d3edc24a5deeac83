#pragma once
#include <string>

#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "app/records/LeagueType.hpp"
#include "ui/widgets/ButtonAids.hpp"

namespace cribbage {
struct LeagueProgressNotification {
  LeagueType leagueType{};
  int medalCount = 0, medalsRemaining = 0;
};

// The ladder of leagues; each stands for a strength of the opponent.
// FIXME: medals are not counted yet, and everybody may play the first six leagues.
class LeagueManager : public ReadyService {
 public:
  static constexpr NotificationName LeagueUpdated{"leagueUpdated"}, LeagueAddedMedal{"LeagueAddedMedal"};
  static inline bool& isMedalGranting = AndroidBackButton::isSuspended;
  static LeagueType CurrentLeague() { return LeagueType::Diamond; }
  static bool IsLeagueUnlocked(LeagueType league) { return CurrentLeague() >= league; }
  static std::string GetSpriteForNextMedal() { return "star"; }
  struct Standing {
    int difficulty = 0;
    LeagueType type{};
  };
  static constexpr int LeagueCount = 18, MedalsRequired = 5;
  static Standing Current() { return {int(CurrentLeague()) - int(LeagueType::Coal) + 1, CurrentLeague()}; }
  static int MedalsRemaining() { return MedalsRequired; }
  static LeagueType DifficultyToLeagueType(int difficulty) {
    return LeagueType(std::max(difficulty - 1, 0) + int(LeagueType::Coal));
  }
  static void AddMedals(int, std::string_view) { isMedalGranting = false; }
  static bool ReadyToLevelUp() { return false; }
  static void LevelUp() {}
};
}
