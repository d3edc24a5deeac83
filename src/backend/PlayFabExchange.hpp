#pragma once
#include "backend/PlayFabDataStore.hpp"
#include "engine/routine.hpp"

namespace cribbage {
// Script calls that take along what the queues hold. Such a call is kept with its number until it is answered, and sent
// again unchanged, after a restart too. What it took leaves the queues only then: nothing is lost or counted twice.
struct PlayFabExchange {
  using Answer = std::function<void(const ExecuteCloudScriptResult& result, const SentExchange& sent)>;
  // Fills in parameters, and what they take from which queue, when it is this call's turn.
  using Packer = std::function<void(Json& parameters, SentExchange& sent)>;

  // One after the other, and first what an earlier one still owes.
  static engine::Routine Run(std::string functionName, Packer pack, Answer answer);
  static void PackStatistics(Json& parameters, SentExchange& sent);
  static void PackSettings(Json& parameters, SentExchange& sent);
  static void PackSessions(Json& parameters, SentExchange& sent);
  static Json LeagueProgress();
  // The first thousand: a request may name no more, and the account keeps no more.
  using Ids = PlayFabDataStore::Ids;
  static Ids EachOnce(const Ids& ids);
  // The account adds up what its devices have earned, less what their promotions took.
  static void CountMedals(int earned, int spent = 0);

  static void ApplySync(const Json& functionResult);
  static void UpdateSettings(const std::map<std::string, Json>& settings);
  static void UpdateSessions(const Sessions& sessions);
  static void UpdateStatistics(const Statistics& statistics);
};
}
