/*
 * Turns each tournament action into one call of the API client. The service keeps no state of its
 * own: a caller gets the new standing from the reply. Custom and Extra default to raw JSON for
 * callers without types of their own.
 */
#pragma once
#include "cloud/sdk/TournamentTypes.hpp"

namespace cribbage::ZentoCloudSDK {
// Tournaments of the cloud service. The game's own tournaments are the back end's.
class TournamentsService {
 public:
  explicit TournamentsService(IAPIClient& client) : client(client) {}

  template <class Custom = Json, class Extra = Json>
  engine::Task<APIResponse<CombinedStateResponse<Custom, Extra>>> GetTournamentCombinedState(std::string definitionId) {
    using Reply = CombinedStateResponse<Custom, Extra>;
    // No id means no tournament: the answer is a finished, successful and empty reply, and no
    // request goes out.
    if (definitionId.empty()) return engine::Finished(APIResponse<Reply>::Response({}));
    // Asking changes nothing, so this is the one call here that may be repeated.
    return client.SendRequest<Reply>(BasePath + "getCombinedState", CombinedStateRequest{definitionId}, true);
  }
  template <class Extra = Json>
  engine::Task<APIResponse<TournamentState<Extra>>> JoinTournament(std::string tournamentId, std::string segment,
                                                                   int64_t score, const Extra& extraInfo) {
    const JoinTournamentRequest<Extra> request{tournamentId, segment, score, extraInfo};
    // Not repeated, since the first attempt may have taken effect although its reply was lost.
    return client.SendRequest<TournamentState<Extra>>(BasePath + "join", request, false);
  }
  engine::Task<APIResponse<BasicSuccessResponse>> LeaveTournament(std::string tournamentId) {
    return client.SendRequest<BasicSuccessResponse>(BasePath + "leave", LeaveTournamentRequest{tournamentId}, false);
  }
  template <class Extra = Json>
  engine::Task<APIResponse<UpdateResult<Extra>>> IncrementScore(std::string tournamentId, int64_t incrementAmount) {
    const IncrementScoreRequest request{tournamentId, incrementAmount};
    // A repeat could add the amount twice: with 10 points and a lost reply, the score would rise
    // by 20.
    return client.SendRequest<UpdateResult<Extra>>(BasePath + "incrementScore", request, false);
  }
  template <class Extra = Json>
  engine::Task<APIResponse<UpdateResult<Extra>>> UpdateExtraInfo(std::string tournamentId, const Extra& extraInfo) {
    // Converted here in the named form, in which enumerations go by name as in the rest of the
    // request.
    const UpdateExtraInfoRequest request{tournamentId, ToJson(extraInfo, NamedForm)};
    return client.SendRequest<UpdateResult<Extra>>(BasePath + "updateExtraInfo", request, false);
  }

 private:
  static inline const std::string BasePath = "v1/tournaments/";
  // Not owned; the client has to outlive the service and its calls.
  IAPIClient& client;
};
}
