#pragma once
#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "base/event.hpp"
#include "tournaments/TournamentRecords.hpp"

namespace cribbage {
// How far the manager is with this player; runned: all is known, and games count.
ENUMERATION(EnumInitializationState, awaiting, locked, initialization, runned)

struct TournamentNotifications {
  using Name = NotificationName;
  static constexpr Name TOURNAMENT_DATA_WAS_UPDATED{"ts:DataWasUpdated"};
  static constexpr Name TOURNAMENT_STATE_WAS_CHANGED{"ts:stateWasChanged"};  // data: the EnumTournamentState
  static constexpr Name TOURNAMENT_JOIN{"ts:join"};
  static constexpr Name TOURNAMENT_OUT{"ts:out"};          // these two bring the TournamentPlayerData
  static constexpr Name PLAYER_CAN_BE_OUT{"ts:canBeOut"};  // the place is known, the result can be collected
  static constexpr Name TOURNAMENT_LOCK{"ts:tournamentLock"};
  static constexpr Name TOURNAMENT_SCORE_CHANGED{"ts:tournamentScoreChanged"};  // data: what was added
  static constexpr Name CHANGE_PLAYER_TOURNAMENT_PLACE{"ts:changeTournamentPlace"};
};

// The weekend's tournament: knows its dates, counts the player's won games in it, and pays the result. Groups and
// places are the back end's.
class TournamentManager : public IInitializableService {
 public:
  using Participants = std::vector<TournamentParticipantData>;
  TournamentManager();
  engine::Task<> Initialize() override;

  static EnumInitializationState InitializationState();
  static const ITournamentData* TournamentData();       // null until it runs for this player
  static const ITournamentData* ForceTournamentData();  // also while it doesn't
  static const CrownsConfigData* CrownsData();          // null: this one is without crowns
  static bool IsTurnamentRunned();
  static bool TournamentIsActivated();
  static std::string EntryReward();
  static std::string DateInfo();

  // The player's entry.
  static bool IsPlayerHasData();
  static bool CanBeJoinedToTournament();
  static bool IsJoinedToTournament();
  static bool IsInFinishedTournament();  // its result waits to be collected
  static bool CheckOnReward();
  static std::string PlayerTournmanetReward();
  static int PlayerTournamentPlace();
  static int PlayerTempPosition();  // 0: not known
  static int PlayerScoreInTournmanet();
  static int LastAddedScoreInTournmanet();
  static int ParticipantsInPlayerTournament();
  static std::string TournamentJoinedSeason();
  static void GetTournamentParticipants(std::function<void(const Participants&)> callback = {});
  static void GetTournamentReward();

  // Crowns and their seasons.
  static inline bool IsUpdateSeasonSend = false;  // a season is just being closed
  static int CrownPoints();
  static bool IsFirstCrownExperience();       // has never had any
  static int GetTotalEarnedCrownsInSeason();  // in all seasons that there are
  static int GetTotalCrownsInSeason();
  static void TournamentSeasonUpdate();

  static bool FTUEWasShown();
  static void PassFTUE();
  static bool ShowTournamentIntro();
  static void PassIntro();

  // For testers.
  static void JoinFromDebug(int score);
  static void ChangeScoreFromDebug(int score);
  static void ChangeNameFromDebug(const std::string& name);
  static void ChangeLeagueFromDebug(int league);
  static void ChangeCrownPointsFromDebug(int delta);

 private:
  std::string _lastConnectedID;
  Subscription facebookLogin;
};
}
