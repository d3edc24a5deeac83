/*
 * Describes the JSON of the tournament calls: definitions, running tournaments with their
 * leaderboards, and the request bodies. The templates leave the game-specific parts open, and each
 * Fields method lists the members by their key in the JSON. Status refines what the service sent
 * into what it means for this player.
 */
#pragma once
#include "cloud/sdk/IAPIClient.hpp"

// What the cloud service tells about tournaments. The parameters are the caller's own JSON types.
namespace cribbage::ZentoCloudSDK {
// The service sends the first five; the others are this side's.
ENUMERATION(TournamentStatus, Scheduled, Announced, Open, Closed, Ended, OpenNotJoined, ClosedNotJoined, NoneSchedule)

struct Schedule {
  int StartTimestamp = 0, Duration = 0, RepeatRate = 0;
  // The quoted names are the service's keys: members may be renamed freely, the strings may not.
  void Fields(Archive& a) { a("startTimestamp", StartTimestamp), a("duration", Duration), a("repeatRate", RepeatRate); }
};
template <class TCustomData>
struct TournamentDefinition {
  std::string DefinitionId;
  int ShardSize = 0;
  // Written with its namespace because the member has the same name as its type and hides it
  // inside the class.
  ZentoCloudSDK::Schedule Schedule;
  int AnnounceDuration = 0, OpenDuration = 0;
  std::vector<std::string> Segments;
  // The braces matter for plain types: an int given as the parameter starts at 0 rather than
  // undefined.
  TCustomData CustomData{};
  void Fields(Archive& a) {
    a("definitionId", DefinitionId), a("shardSize", ShardSize), a("schedule", Schedule);
    a("announceDuration", AnnounceDuration), a("openDuration", OpenDuration), a("segments", Segments);
    a("customData", CustomData);
  }
};
template <class TParticipantExtraInfo>
struct TournamentParticipantInfo {
  std::string DisplayName;
  TParticipantExtraInfo Extra{};
  void Fields(Archive& a) { a("displayName", DisplayName), a("extra", Extra); }
};
// TEntryInfo is whatever hangs on a place in the list: TournamentState puts a name and the extra
// info there, UpdateResult the extra info alone.
template <class TEntryInfo>
struct LeaderboardEntry {
  std::string Id;
  int64_t Score = 0;
  int Rank = 0;
  TEntryInfo Info{};
  void Fields(Archive& a) { a("id", Id), a("score", Score), a("rank", Rank), a("info", Info); }
};

template <class TParticipantExtraInfo>
struct TournamentState {
  // As received, and what Fields writes back. Code that decides what the player sees wants
  // Status(), which is worked out on each call and not stored.
  TournamentStatus RawStatus = TournamentStatus::Scheduled;
  std::string Id, DefinitionId;
  int Start = 0, End = 0;
  bool PlayerLeft = false;
  std::vector<LeaderboardEntry<TournamentParticipantInfo<TParticipantExtraInfo>>> Leaderboard;
  void Fields(Archive& a) {
    a("status", RawStatus), a("id", Id), a("definitionId", DefinitionId), a("start", Start), a("end", End);
    a("playerLeft", PlayerLeft), a("leaderboard", Leaderboard);
  }
  // Only who takes part sees the leaderboard; for them a closed tournament goes on.
  TournamentStatus Status() const {
    // With an empty leaderboard, Open becomes OpenNotJoined and Closed becomes ClosedNotJoined.
    // With entries, both come out as Open. Scheduled, Announced and Ended pass through either way.
    const bool joined = !Leaderboard.empty();
    if (RawStatus == TournamentStatus::Closed)
      return joined ? TournamentStatus::Open : TournamentStatus::ClosedNotJoined;
    if (RawStatus == TournamentStatus::Open && !joined) return TournamentStatus::OpenNotJoined;
    return RawStatus;
  }
};
template <class TCustomData, class TParticipantExtraInfo>
struct CombinedStateResponse {
  // Both optionals are empty and the list has no elements in a default object, which is also the
  // answer for an empty definition id.
  std::optional<ZentoCloudSDK::TournamentDefinition<TCustomData>> TournamentDefinition;
  std::optional<TournamentState<TParticipantExtraInfo>> CurrentTournament;
  std::vector<TournamentState<TParticipantExtraInfo>> PendingTournaments;
  void Fields(Archive& a) {
    a("tournamentDefinition", TournamentDefinition), a("currentTournament", CurrentTournament);
    a("pendingTournaments", PendingTournaments);
  }
};
template <class TParticipantExtraInfo>
struct UpdateResult : BasicSuccessResponse {
  // Unlike the entries of a leaderboard, this one carries the extra info directly, without the
  // display name around it.
  ZentoCloudSDK::LeaderboardEntry<TParticipantExtraInfo> LeaderboardEntry;
  void Fields(Archive& a) { BasicSuccessResponse::Fields(a), a("leaderboardEntry", LeaderboardEntry); }
};

struct CombinedStateRequest {
  std::string TournamentDefinitionId;
  void Fields(Archive& a) { a("tournamentDefinitionId", TournamentDefinitionId); }
};
template <class TEntryInfo>
struct JoinTournamentRequest {
  std::string TournamentId, Segment;
  // As wide as the score in LeaderboardEntry, so a value survives the way there and back.
  int64_t Score = 0;
  TEntryInfo ExtraInfo{};
  void Fields(Archive& a) {
    a("tournamentId", TournamentId), a("segment", Segment), a("score", Score), a("extraInfo", ExtraInfo);
  }
};
struct LeaveTournamentRequest {
  std::string TournamentId;
  void Fields(Archive& a) { a("tournamentId", TournamentId); }
};
struct IncrementScoreRequest {
  std::string TournamentId;
  int64_t IncrementAmount = 0;
  void Fields(Archive& a) { a("tournamentId", TournamentId), a("incrementAmount", IncrementAmount); }
};
// The extra info is JSON already, converted by the caller, which spares this request a template
// parameter.
struct UpdateExtraInfoRequest {
  std::string TournamentId;
  Json ExtraInfo;
  void Fields(Archive& a) { a("tournamentId", TournamentId), a("extraInfo", ExtraInfo); }
};
}
