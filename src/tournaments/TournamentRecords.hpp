#pragma once
#include "app/records/PlayerPortrait.hpp"
#include "base/archive.hpp"
#include "base/date.hpp"

// What the back end tells of a tournament, and what the game makes of it.
namespace cribbage {
// Of the tournament itself; locked: still running, but nobody can join any more.
ENUMERATION(EnumTournamentState, isNew, announce, activate, locked, finished)

struct TournamentConstants {
  static constexpr int UNLOCK_LEVEL = 8, SECONDS_TO_ANNOUNCE_TOURNAMENT = 28800, SECONDS_TO_LOCK_TOURNAMENT = 28800;
};

// The one that the back end has opened.
struct RunnedTournmanetData {
  std::string id;
  double startTime = 0, finishTime = 0;  // seconds since 1970, UTC
  void Fields(Archive& a);
};
// The weekly one, while none is open.
struct TournamentScheduleData {
  int d = 0;  // day of the week, 0 is Sunday
  int h = 0, zone = 0, duration = 0, announceCoolDown = 0, lockCoolDown = 0;
  int AnnounceCoolDown() const;
  int LockCoolDown() const;
  void Fields(Archive& a);
};
struct TournamentRewardData {
  std::string entry;
  std::vector<std::string> finish;  // coins by place
  void Fields(Archive& a);
};
struct TournamentExperienceConfigs {
  bool showWelcomeDialogAfterUnlock = false, showWelcomeDialogAfterFirstOpen = false;
  int visibleLevel = 0;  // from here on the locked button is seen
  void Fields(Archive& a);
};

class CrownsConfigData {
 public:
  std::vector<int> rewards;  // crown points by place
  std::vector<int> levels;   // ascending; each point reached is a crown
  int MaxCrownPoints() const { return levels.empty() ? 0 : levels.back(); }
  int MaxCrownLevel() const { return int(levels.size()); }
  int CrownPointsReward(int index) const;       // of the place less one
  int CrownLevel(int points) const;             // the highest crown reached; -1 below the first
  int GetCrownCountByPoints(int points) const;  // -1, too, below the first
  int CrownsFor(int points) const { return CrownLevel(points) + 1; }
  void Fields(Archive& a);
};

namespace Tournament {
// What the others see of a player.
class TournamentParticipantInfo {
 public:
  std::string avatar, name;  // avatar: the id in the social network
  int league = 1, crownPoints = 0;
  std::string portraitJson;
  PlayerPortrait GetPortrait() const;
  void SetPortrait(const PlayerPortrait& portrait);
  void Fields(Archive& a);
};
}

struct TournamentParticipantData {
  std::string id;
  Tournament::TournamentParticipantInfo info;
  int score = 0;
  std::string canBeReward;  // coins of this place
  void Fields(Archive& a);
};

// The player's entry in a tournament.
struct TournamentPlayerData {
  std::string id, groupId;
  int score = 0;  // 0: not joined
  Tournament::TournamentParticipantInfo info;
  std::string segment, reward;
  int place = 0;  // 0 until the places are given
  std::string ab, crownsSeason;
  std::vector<TournamentParticipantData> participants;
  int TempPlace() const { return place != 0 ? place : provisionalPlace; }
  void SetTempPlace(int value) { provisionalPlace = value; }
  void Fields(Archive& a);

 private:
  int provisionalPlace = 0;
};

struct TournamentResponseData {
  std::optional<RunnedTournmanetData> runned;
  TournamentRewardData reward;
  TournamentScheduleData schedule;
  std::optional<TournamentExperienceConfigs> experience;
  std::optional<CrownsConfigData> crowns;  // none: a tournament without crowns
  int unlockLevel = TournamentConstants::UNLOCK_LEVEL;
  std::string error;
  const std::string& ResponseError() const { return error; }
  void Fields(Archive& a);
};

// The tournament of the moment, as everybody else sees it.
class ITournamentData {
 public:
  virtual ~ITournamentData() = default;
  virtual std::string TournamentID() const = 0;
  virtual Utc StartDate() const = 0;
  virtual Utc FinishDate() const = 0;
  virtual Utc LockDate() const = 0;
  virtual EnumTournamentState State() const = 0;
  virtual int UnlockLevel() const = 0;
  virtual const cribbage::TournamentExperienceConfigs* TournamentExperienceConfigs() const = 0;
};
}
