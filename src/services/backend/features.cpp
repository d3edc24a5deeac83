#include "base/log.hpp"
#include "engine/task.hpp"
#include "services/backend/script.hpp"

namespace services {
std::map<std::string, FeatureVisit>& LoginVisits() {
  static auto& visits = *new std::map<std::string, FeatureVisit>;
  return visits;
}
std::map<std::string, FeatureVisit>& SyncVisits() {
  static auto& visits = *new std::map<std::string, FeatureVisit>;
  return visits;
}
std::map<std::string, FeatureTitleData>& ComputedTitleData() {
  static auto& entries = *new std::map<std::string, FeatureTitleData>;
  return entries;
}

// One feature's trouble is no reason to turn a player away.
Json VisitFeatures(const std::map<std::string, FeatureVisit>& visits, Account& player, const Json& arguments) {
  Json answer = Json::object();
  for (auto& [feature, visit] : visits) {
    player.Database().Run("SAVEPOINT feature");
    std::string trouble;
    try {
      Json added = Json::object();
      visit(player, arguments, added);
      answer.update(added);
    } catch (const BackendError& refused) {
      trouble = refused.message;
    } catch (const Json::exception& wrong) {
      trouble = wrong.what();
    }
    if (!trouble.empty()) {
      player.Database().Run("ROLLBACK TO feature");
      engine::PostToMain([text = feature + " at a login or sync: " + trouble] { LogError("{}", text); });
    }
    player.Database().Run("RELEASE feature");
  }
  return answer;
}

Json TitleDataOf(Account& player) {
  Json texts = player.Data().TitleData();
  for (auto& [name, compute] : ComputedTitleData()) texts[name] = compute(player).dump();
  return texts;
}
}
