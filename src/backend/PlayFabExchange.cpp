#include "backend/PlayFabExchange.hpp"

#include "app/JoinedRecord.hpp"
#include "app/Setting.hpp"
#include "backend/PlayFabMigrator.hpp"
#include "backend/PlayFabShared.hpp"
#include "base/guid.hpp"
#include "engine/task.hpp"
#include "progression/LeagueManager.hpp"

namespace cribbage {
using Store = PlayFabDataStore;
using engine::Preferences;

static Json Pairs(const Statistics& queue, const std::function<int(const std::string&, int)>& value) {
  Json list = Json::array();
  for (auto& [key, queued] : queue) list.push_back({{"key", key}, {"value", value(key, queued)}});
  return list;
}
void PlayFabExchange::PackStatistics(Json& parameters, SentExchange& sent) {
  sent.statistics = Store::statisticsQueue(), sent.highScores = Store::highScoreQueue();
  if (!sent.statistics.empty())
    parameters["stats"] = Pairs(sent.statistics, [](const std::string&, int queued) { return queued; });
  if (!sent.highScores.empty())
    parameters["highScores"] =
        Pairs(sent.highScores, [](const std::string& key, int) { return PlayFabManager::GetHighScoreStatistic(key); });
}
void PlayFabExchange::PackSettings(Json& parameters, SentExchange& sent) {
  sent.settings = Store::settingsQueue();
  if (!sent.settings.empty()) parameters["settings"] = sent.settings;
}
void PlayFabExchange::PackSessions(Json& parameters, SentExchange& sent) {
  sent.sessions = Store::sessionQueue();
  if (!sent.sessions.empty()) parameters["sessions"] = PlayFabManager::CompressedSessions();
}
constexpr Setting<int> kEarned{"medalsEarned", kOfPlayer}, kSpent{"medalsSpent", kOfPlayer};
static const JoinedRecord joinedMedals[] = {kEarned.key, kSpent.key};
void PlayFabExchange::CountMedals(int earned, int spent) {
  kEarned.Set(kEarned.Get() + earned);
  kSpent.Set(kSpent.Get() + spent);
}
PlayFabExchange::Ids PlayFabExchange::EachOnce(const Ids& ids) {
  constexpr size_t kMost = 1000;
  Ids found;
  std::set<std::string> known;
  for (auto& id : ids)
    if (found.size() < kMost && known.insert(id).second) found.push_back(id);
  return found;
}
Json PlayFabExchange::LeagueProgress() {
  const auto type = LeagueManager::CurrentLeague();
  return {{"leagueType", Name(type)}, {"leagueMedals", LeagueManager::Info().medalCount},
          {"leagueIndex", int(type)}, {kEarned.key, kEarned.Get()},
          {kSpent.key, kSpent.Get()}, {"challenges", EachOnce(Store::challengeQueue())}};
}

static void TakeFrom(Statistics& queue, const Statistics& sent,
                     const std::function<bool(int& queued, int sent)>& isDone) {
  for (auto& [key, value] : sent)
    if (const auto found = queue.find(key); found != queue.end() && isDone(found->second, value)) queue.erase(found);
  Store::MarkDirty(queue);
}
// What has arrived leaves the queues; what came since stays.
static void Settle(const SentExchange& sent) {
  TakeFrom(Store::statisticsQueue(), sent.statistics, [](int& queued, int value) { return (queued -= value) == 0; });
  TakeFrom(Store::highScoreQueue(), sent.highScores, [](int& queued, int value) { return queued == value; });
  auto& settings = Store::settingsQueue();
  for (auto& [name, value] : sent.settings)
    if (const auto found = settings.find(name); found != settings.end() && found->second == value)
      settings.erase(found);
  Store::MarkDirty(settings);
  auto& sessions = Store::sessionQueue();
  for (auto& session : sent.sessions) {
    const auto found = std::find_if(sessions.begin(), sessions.end(), [&](auto& s) { return s.date == session.date; });
    if (found != sessions.end()) sessions.erase(found);
  }
  Store::MarkDirty(sessions);
  for (auto& part : sent.request.FunctionParameter)
    if (part.is_object() && part.contains(kEarned.key))
      PlayFabExchange::CountMedals(-part[kEarned.key].get<int>(), -part[kSpent.key].get<int>());
  if (sent.request.FunctionParameter.contains("parseMigration")) PlayFabMigrator::CompleteMigration();
}

void PlayFabExchange::UpdateSettings(const std::map<std::string, Json>& settings) {
  Store::settings() = settings;
  Store::MarkDirty(Store::settings());
}
void PlayFabExchange::UpdateSessions(const Sessions& sessions) {
  auto& info = Store::sessionInfo();
  info.count = sessions.count, info.firstSession = sessions.firstSession, info.lastSession = sessions.lastSession;
  Store::MarkDirty(info);
}
void PlayFabExchange::ApplySync(const Json& functionResult) {
  OnSyncClientResult reply;
  FromJson(functionResult, reply);
  if (reply.settings) UpdateSettings(*reply.settings);
  if (reply.sessions) UpdateSessions(*reply.sessions);
  if (reply.Statistics) UpdateStatistics(*reply.Statistics);
}

namespace {
bool isExchanging = false;
struct Turn {
  Turn() { isExchanging = true; }
  Turn(const Turn&) = delete;
  ~Turn() { isExchanging = false; }
};

struct ExchangeReply {
  engine::Completion<> came;
  std::optional<ExecuteCloudScriptResult> result;
  std::optional<PlayFabError> error;
  bool WasLost() const {  // or may have been
    return error &&
           (error->Error == PlayFabErrorCode::ConnectionError || error->Error == PlayFabErrorCode::ServiceUnavailable);
  }
};
}

static void Keep(const SentExchange& sent) {
  Store::sentExchange() = sent;
  Store::MarkDirty(Store::sentExchange());
}

// A refused script has changed nothing, so its queues go out anew; a lost one may have, and is asked for again.
static engine::Routine Deliver(SentExchange sent, std::shared_ptr<ExchangeReply> reply) {
  const auto owner = Store::Owner();
  PlayFabManager::ExecuteCloudScript(sent.request,
                                     [reply](const ExecuteCloudScriptResult* result, const PlayFabError* error) {
                                       if (result) reply->result = *result;
                                       if (error) reply->error = *error;
                                       reply->came.Set();
                                     });
  co_await reply->came.Get();
  if (Store::Owner() != owner) {
    reply->result.reset(), reply->error = PlayFabError{.ErrorMessage = "Another player has logged in"};
    co_return;
  }
  if (reply->WasLost() || !PlayFabManager::IsLoggedIn()) co_return;
  Keep({});
  if (reply->result && !reply->result->Error) Settle(sent);
}

engine::Routine PlayFabExchange::Run(std::string functionName, Packer pack, Answer answer) {
  while (isExchanging) co_await engine::NextFrame();
  const Turn turn;
  auto reply = std::make_shared<ExchangeReply>();
  SentExchange sent = Store::sentExchange();
  if (sent.IsOwed()) {
    co_await Deliver(sent, reply);
    if (reply->result && !reply->result->Error) ApplySync(reply->result->FunctionResult);
  }
  if (!reply->WasLost()) {
    reply = std::make_shared<ExchangeReply>();
    sent = {};
    sent.request = {.FunctionName = functionName, .FunctionParameter = Json::object(), .RequestId = NewGuid()};
    sent.league = LeagueManager::Info();
    pack(sent.request.FunctionParameter, sent);
    Keep(sent);
    Store::Save();
    Preferences::Save();  // before it leaves: a kill must not forget what the back end may count
    co_await Deliver(sent, reply);
  }
  const auto lost = [&] {
    return ExecuteCloudScriptResult{
        .Error = ScriptExecutionError{.Error = "CloudScriptHTTPRequestError", .Message = reply->error->ErrorMessage}};
  };
  answer(reply->result ? *reply->result : lost(), sent);
}
}
