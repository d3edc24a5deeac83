#pragma once
#include "app/logs/LogicLog.hpp"
#include "app/records/PlayFab.hpp"
#include "tournaments/TournamentRecords.hpp"

// The back end's scripts for tournaments. What changes a score or pays is a SureCall: its answer is heard by
// PlayerTournament, after a restart too.
namespace cribbage {
template <class T>
struct TournamentReply {
  T data;
  std::string error;
  const std::string& ResponseError() const { return error; }
  void Fields(Archive& a) { a("data", data), a("error", error); }
};

struct TournamentResponseParser {
  using Result = ExecuteCloudScriptResult;
  // False for whatever went wrong, on the way, in the script or in the reading.
  template <class T>
  static bool ResponseParser(const std::string& commandName, const Result* result, const PlayFabError* error,
                             T& responseData) {
    const auto& log = TournamentLogCommand::Instance();
    if (error || result->Error) {
      log.RequestError(commandName, error ? error->ErrorMessage : result->Error->Message);
      return false;
    }
    log.RequestResponse(commandName, result->FunctionResult);
    const auto problems =
        result->FunctionResult.is_object() ? FromJson(result->FunctionResult, responseData) : std::vector{NoReply()};
    if (!problems.empty())
      log.RequestError(commandName, fmt::format("Response Parsing error. Exception: {}\n Result:{}", problems.front(),
                                                result->FunctionResult.dump()));
    return problems.empty() && responseData.ResponseError().empty();
  }

 private:
  static std::string NoReply() { return "no reply"; }
};

struct TournamentDataCommand {
  static constexpr auto COMMAND = "onGetTournamentData";
  static void GetTournamentData(const std::string& abTournamentVersion, const std::string& abExpirianceVersion,
                                const std::optional<std::string>& abCrownsVersion,
                                const std::optional<std::string>& rewardsConfigId,
                                std::function<void(const TournamentResponseData&)> callBack,
                                std::function<void()> ErrorCallBack);
};
struct PlayerTournamentDataCommand {
  static constexpr auto COMMAND = "onGetPlayerTournamentData";
  static void GetPlayerTournamentData(std::function<void(const TournamentPlayerData&)> callBack,
                                      std::function<void()> errorListener);
};
struct GetTournamentParticipantsCommand {
  static constexpr auto COMMAND = "onGetTournament";
  static void GetTournamentParticipants(std::function<void(std::vector<TournamentParticipantData>)> callBack);
};
struct UpdatePlayerInfoInTournamentCommand {
  static constexpr auto COMMAND = "onInfoTournament";
  static void UpdateInfo(const Tournament::TournamentParticipantInfo& playerInfo);
};

struct TournamentScoreReupdateDelay {
  static constexpr int REPEAT_TIMES = 6, REPEAT_DELAY = 5;
};
// These report a silence at once, and come through all the same.
struct JoinTournamentCommand {
  static constexpr auto COMMAND = "onJoinTournament";
  static void Join(const std::string& abVersion, const std::string& tournamentID, const std::string& rewardsConfigId,
                   int score, const Tournament::TournamentParticipantInfo& info);
};
struct ModifyTournamentScoreCommand {
  static constexpr auto COMMAND = "onScoreTournament";
  static void ModifyScore(const std::string& tournamentID, int modifierScore);
};
struct OutTournamentCommand {
  static constexpr auto COMMAND = "onOutTournament";
  static void OutTournament(const std::string& tournamentID, const std::optional<std::string>& abCrownsVersion);
};
struct TournamentSeasonUpdateCommand {
  static constexpr auto COMMAND = "onSwitchCrownsSeason";
  static void UpdateSeason(const std::string& crownsSeason, int crownPoints);
};
}
