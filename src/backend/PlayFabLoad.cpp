#include "analytics/AnalyticsManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/Singletons.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "app/records/EventToRecord.hpp"
#include "backend/PlayFabExchange.hpp"
#include "backend/PlayFabMigrator.hpp"
#include "backend/PlayFabShared.hpp"
#include "base/secrets.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "progression/LeagueManager.hpp"

// Loads all that the account holds: at a login, and when somebody asks.
namespace cribbage {
using Store = PlayFabDataStore;

int PlayFabSync::clientVersion() {
  constexpr int kOldest = 0x10501;
  int version = 0, parts = 0;
  std::istringstream text(SystemInfoManager::BundleVersion());
  for (std::string part; parts < 3 && std::getline(text, part, '.'); ++parts)
    version = version << 8 | (std::atoi(part.c_str()) & 0xffff);
  return parts < 3 ? kOldest : version;
}

static void PackLogin(Json& parameters, SentExchange& sent) {
  parameters["bundleVersion"] = SystemInfoManager::BundleVersion();
  parameters["clientVersion"] = PlayFabSync::clientVersion();
  parameters["isNewAccount"] = ThePlayFab().isNewAccount;
  parameters["challenges"] = PlayFabExchange::LeagueProgress();
  PlayFabExchange::PackStatistics(parameters, sent);
  if (const auto migration = PlayFabMigrator::GetMigrationParameters()) {
    LogInfo("parseMigration: {}", migration->dump());
    parameters["parseMigration"] = *migration;
  }
  parameters["initialDiscardHand"] = VariableManager::Bool(ABTestPredefinedVariable::HintInventoryItemEnabled);
}

static const std::string* TextIn(const UserData& data, const char* key) {
  const auto found = data.find(key);
  return found == data.end() ? nullptr : &found->second.Value;
}
void ApplySessions(const UserData& data) {
  auto& info = Store::sessionInfo();
  const auto date = [&](const char* key, std::optional<Utc>& value) {
    Utc read;
    if (const auto* text = TextIn(data, key); text && FromIso(*text, read))
      value = read;
    else if (text)
      LogError("{} is no date: {}", key, *text);
  };
  if (const auto* count = TextIn(data, "sessionCount")) info.count = std::atoi(count->c_str());
  date("firstSession", info.firstSession), date("lastSession", info.lastSession);
  if (const auto* seasons = TextIn(data, "tournamentSeasonsStats"))
    PlayFabManager::UpdateCachedUserDataEntry("tournamentSeasonsStats", *seasons);
  Store::MarkDirty(info);
}
static void ApplyCurrencies(const std::map<std::string, int>& balances) {
  Store::currencies().clear();
  for (auto& [code, balance] : balances) {
    Store::currencies()[code] = balance;
    NotificationManager::PostNotification({}, PlayFabManager::CurrencyUpdatedNotification, code);
  }
  Store::MarkDirty(Store::currencies());
}
// What was earned since the request left belongs on top of what the back end says.
static void ApplyLeague(const UserData& data, const LeagueInfo& sent) {
  const auto* name = TextIn(data, "leagueType");
  if (!name) return;
  const auto typeOf = [](const LeagueInfo& info) { return info.current() ? info.current()->type : LeagueType::None; };
  const LeagueInfo own = Store::leagueInfo();
  const auto old = typeOf(own), current = LeagueManager::ParseLeagueType(*name);
  const bool promotedSince = own.currentId != sent.currentId && old > current;
  LogInfo("Updating league from {} to {}", Name(old), Name(current));
  const auto* medalText = TextIn(data, "leagueMedals");
  const int medals = medalText ? std::atoi(medalText->c_str()) : 0;
  LogInfo("datastore medal count is {0}, leaguemanager medal count is {0} server medal count is {1}", own.medalCount,
          medals);
  if (!promotedSince) {
    const int since = own.currentId == sent.currentId ? own.medalCount - sent.medalCount : 0;
    Store::SetLeagueInfo(LeagueInfo(current, medals + std::max(0, since)));
    if (LeagueManager::Compare(current, old) > 0) NotificationManager::PostNotification(LeagueManager::LeagueUpdated);
  }
  NotificationManager::PostNotification(LeagueManager::LeagueProgressUpdated);
}
static void ApplyChallenges(const UserData& data) {
  auto& completed = Store::completedChallenges();
  completed.clear();
  if (const auto* ids = TextIn(data, "collectedChallenges")) FromText(*ids, completed);
  Store::MarkDirty(completed);
}

// One unreadable part leaves the others whole.
static void ApplyLogin(const Json& functionResult, const SentExchange& sent) {
  LogInfo("onClientLogin succeeded: {}", functionResult.dump());
  OnClientLoginResult reply;
  for (auto& problem : FromJson(functionResult, reply)) LogError("onClientLogin: {}", problem);
  Guarded("the sessions of a login", [&] { ApplySessions(reply.UserData); });
  if (reply.UserVirtualCurrency) ApplyCurrencies(*reply.UserVirtualCurrency);
  Guarded("the league of a login", [&] { ApplyLeague(reply.UserData, sent.league); });
  Guarded("the challenges of a login", [&] { ApplyChallenges(reply.UserData); });
  if (reply.OffersCatalog) {
    Store::offersCatalog() = *reply.OffersCatalog;
    Store::MarkDirty(Store::offersCatalog());
  }
  Guarded("the inventory of a login",
          [&] { PlayFabManager::UpdateInventory(reply.UserInventory ? &*reply.UserInventory : nullptr); });
  if (reply.Statistics)
    Guarded("the statistics of a login", [&] { PlayFabExchange::UpdateStatistics(*reply.Statistics); });
  NotificationManager::PostNotification({}, PlayFabManager::OnClientLoginNotification, reply);
}

static engine::Routine LoadTags() {
  auto done = std::make_shared<bool>(false);
  PlayFabManager::GetPlayerTags([done](const GetPlayerTagsResult* result, const PlayFabError*) {
    if (result) Store::SetPlayerTags(result->Tags);
    *done = true;
  });
  co_await engine::Until([done] { return *done; });
}

engine::Routine LoadPlayFabUserData(PlayFabSync::Done handler) {
  AuthorizationLogComponent::Instance().AddLog("onClientLogin");
  ThePlayFab().isLoaded = false;
  try {
    co_await PlayFabExchange::Run(
        "onClientLogin2", PackLogin, [](const ExecuteCloudScriptResult& result, const SentExchange& sent) {
          if (result.Error) return LogError("Error executing onClientLogin: {}", WithoutSecrets(ToJson(result)).dump());
          ApplyLogin(result.FunctionResult, sent);
          ThePlayFab().isLoaded = true;
        });
  } catch (const std::exception& error) {
    LogError("the account can't be loaded: {}", error.what());
  }
  if (handler) {
    AuthorizationLogComponent::Instance().AddLog("onClientLogin Finished, go back");
    Guarded("after a login", handler);
  }
  co_await LoadTags();
  auto done = std::make_shared<bool>(false);
  PlayFabManager::GetPlayerEvents([done] { *done = true; });
  co_await engine::Until([done] { return *done; });
}
void PlayFabSync::StartLoadUserData(Done handler) {
  AuthorizationLogComponent::Instance().AddLog("StartLoadUserData");
  CoroutineHelper::Instance().StartRoutine(LoadPlayFabUserData(std::move(handler)));
}
void PlayFabSync::UpdateUserData(Done handler) {
  CoroutineHelper::Instance().StartRoutine(LoadPlayFabUserData(std::move(handler)));
}

void PlayFabSync::GetPlayerTags(PlayFabHandler<GetPlayerTagsResult> handler) {
  PlayFabClient::Call("GetPlayerTags", Json{{"PlayFabId", PlayFabManager::PlayFabId()}}, std::move(handler));
}
bool PlayFabSync::HasPlayerTag(const std::string& tagName) {
  const auto& tags = Store::PlayerTags();
  const bool whole = tagName.find('.') != tagName.npos;
  return std::any_of(tags.begin(), tags.end(),
                     [&](auto& tag) { return whole ? tag == tagName : tag.ends_with(tagName); });
}
void PlayFabSync::GetPlayerEvents(Done handler) {
  PlayFabManager::ExecuteCloudScript("getEventsToRecord", Json::object(), [handler](const ExecuteCloudScriptResult& r) {
    if (r.Error)
      LogError("getEventsToRecord error: {}\n{}", r.Error->Message, r.Logs.dump());
    else {
      std::vector<EventToRecord> events;
      FromJson(r.FunctionResult.value("events", Json::array()), events);
      Guarded("events to record", [&] { AnalyticsManager::LogRemoteEvents(events); });
    }
    if (handler) handler();
  });
}
}
