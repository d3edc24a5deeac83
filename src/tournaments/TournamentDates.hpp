#pragma once
#include "engine/time.hpp"
#include "tournaments/TournamentRecords.hpp"

namespace cribbage {
// When the player was told of a tournament; he is told of each once.
class TournamnetIntroData {
 public:
  static bool CanBeShownIntro();
  static void IntroWasShown(Utc finishDate);
};

// The tournament of the moment, or the next one.
class TournamentData : public ITournamentData {
 public:
  TournamentData() = default;
  explicit TournamentData(const TournamentResponseData& reply);

  std::optional<RunnedTournmanetData> runned;  // none: the schedule tells the dates
  TournamentScheduleData schedule;
  TournamentRewardData reward;
  std::optional<cribbage::TournamentExperienceConfigs> tournamentExperience;
  std::optional<CrownsConfigData> crowns;
  int unlockLevel = TournamentConstants::UNLOCK_LEVEL;
  Utc announceDate{}, startDate{}, lockDate{}, finishDate{};
  EnumTournamentState state = EnumTournamentState::isNew;

  std::string TournamentID() const override { return runned ? runned->id : ""; }
  Utc StartDate() const override { return startDate; }
  Utc FinishDate() const override { return finishDate; }
  Utc LockDate() const override { return lockDate; }
  EnumTournamentState State() const override { return state; }
  int UnlockLevel() const override { return unlockLevel; }
  const cribbage::TournamentExperienceConfigs* TournamentExperienceConfigs() const override {
    return tournamentExperience ? &*tournamentExperience : nullptr;
  }
  std::string ToString() const;
};

struct TournamentDateDetermination {
  static constexpr std::chrono::minutes StartDelay{0};
  static void DeterminateTournamentDates(TournamentData& data);
  static Utc GetStartDate(int d, int h, int zone);
  static Utc FinishDate(Utc startDate, int duration);
  static double CloserCoolDownForChangeState(const TournamentData& data);  // seconds until the next date
  static Utc GetActivateDate(Utc finishDate, int secondsToAnnounce) {
    return finishDate - std::chrono::seconds(secondsToAnnounce);
  }
  static Utc GetLockDate(Utc finishDate, int secondsToLock) { return finishDate - std::chrono::seconds(secondsToLock); }
};
struct TournamentStateModifier {
  static void ModifyTournamentState(TournamentData& data);
};
}
