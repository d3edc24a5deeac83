/*
 * Declares the static calls through which the rest of the game reads the player's league, adds
 * medals and moves up. What is computed inline rests on the numeric order of LeagueType: whether a
 * league is unlocked, which of two is higher, and how a league and a game's difficulty turn into
 * each other. Reordering that enumeration would change all of these at once.
 */
#pragma once
#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "app/records/League.hpp"
#include "app/records/LeagueInfo.hpp"
#include "ui/widgets/ButtonAids.hpp"

namespace cribbage {
// Only pointers to these are returned, so a declaration is enough; a caller that looks inside the
// result has to include the full type.
struct DifficultyAssetDataModel;
struct ChallengeDifficultyAssetData;

ENUMERATION(DifficultyTypeLeague, Default, Fastest, Faster, SlightlyFaster, SlightlySlower)

struct LeagueProgressNotification {
  LeagueType leagueType{};
  int medalCount = 0, medalsRemaining = 0;  // below 0 when there came more than needed
};

// The ladder of leagues; each stands for a strength of the opponent. Medals lead to the next one.
class LeagueManager : public IInitializableService {
 public:
  static constexpr NotificationName LeagueProgressUpdated{"leagueProgressUpdated"}, LeagueUpdated{"leagueUpdated"},
      LeagueUpReadyNotification{"LeagueUpReady"}, LeagueAddedMedal{"LeagueAddedMedal"}, LeagueUP{"LeagueUP"};
  static constexpr double medalCollectDelay = .2;
  // A reference, not a flag of its own: writing here writes AndroidBackButton::isSuspended, and
  // whatever else sets that flag reads here as medals being granted.
  static inline bool& isMedalGranting = AndroidBackButton::isSuspended;
  engine::Task<> Initialize() override;

  static const LeagueInfo& Info();
  static void AddMedals(int count, AddMedalSource source, std::function<void()> completionHandler = {});
  static int MedalsRemaining();
  static int MedalsRequired();
  static bool ReadyToLevelUp();
  static void LevelUp();
  static void DebugUnlockCurrentLeague();
  static void Reset();
  static LeagueType CurrentLeague();
  // The current league counts as unlocked too, as do those with a smaller value.
  static bool IsLeagueUnlocked(LeagueType leagueType) { return CurrentLeague() >= leagueType; }

  static const LeagueDefinition& leagueDefinitions();
  static const std::vector<League>& AvailableLeagues() { return leagueDefinitions().Leagues(); }
  static int LeagueCount() { return int(AvailableLeagues().size()); }
  static const League* LastAvailableLeague();
  static const League* LeagueWithId(const std::string& id);  // null for none
  static std::string GetLeagueId(LeagueType leagueType);     // empty for none
  static std::string GetCurrentLeagueID() { return GetLeagueId(CurrentLeague()); }
  static std::string FindNextLeagueId(const std::string& leagueId);
  static std::string FindNextLeagueId(const League& league) { return FindNextLeagueId(league.id); }
  static LeagueType ParseLeagueType(const std::string& value) { return Parse<LeagueType>(value); }
  // Gives 1, 0 or -1: for a higher lt1 it is 1 - 0, for equal ones 0 - 0, for a lower one 0 - 1.
  static int Compare(LeagueType lt1, LeagueType lt2) { return (lt1 > lt2) - (lt1 < lt2); }
  static int GetCostLeagueByType(LeagueType leagueType);

  static const DifficultyAssetDataModel* GetDifficultyAsset(LeagueType leagueType);
  static const ChallengeDifficultyAssetData* GetChallengeDifficultyAsset(const std::string& challengeID);
  static bool IsAssedIDExist(const std::string& assedID);
  static int GetMedalIndex(const League* league, int medalWithinLeague);
  static int GetNextMedalIndex();
  static std::string GetSpriteForNextMedal();
  static std::string GetSpriteForLastMedal();
  static std::string GetSpriteForNthMedalInNextLeague(int medalWithinLeague);

  // A game's difficulty begins with 1, a league's number with 0: these are not the reverse of each other.
  static LeagueType DifficultyToLeagueType(int difficulty) {
    // Difficulty 3 is two leagues past Coal; 1, 0 and negative numbers all give Coal. There is no
    // upper bound, so the caller must not exceed the last league.
    return LeagueType(std::max(difficulty - 1, 0) + int(LeagueType::Coal));
  }
  static int LeagueTypeToDifficulty(LeagueType type) { return int(type) - (type < LeagueType::Coal ? 1 : 10); }
  // The 1 makes up for the two ways of counting: league number 2 gives difficulty 3.
  static int CurrentDifficulty() { return LeagueTypeToDifficulty(CurrentLeague()) + 1; }

 private:
  static void MedalWasAdded();
  static void Promote();
  static engine::Routine AddMedalsCoroutine(int count, std::function<void()> completionHandler);
};
}
