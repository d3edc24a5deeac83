#include "cloud/variables/Experiments.hpp"

#include "app/records/TitleData.hpp"
#include "backend/PlayFabManager.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
const std::string& ABScoringBreakDown::ScoringBreakDownID() {
  static const auto id = VariableManager::Text(Variable::ScoringBreakdownConfigId);
  return id;
}
bool ABScoringBreakDown::GetScoringTypeState(ScorintType type) {
  static const auto states = [] {
    const auto& all = *PlayFabManager::TitleData().scoringBreakdownConfig;
    const auto chosen = all.find(ScoringBreakDownID());
    return chosen == all.end() ? std::map<std::string, bool>() : chosen->second;
  }();
  const auto state = states.find(std::string(Name(type)));
  return CheckOnABTest() && state != states.end() && state->second;
}
const std::string& ABTestExpandedBundleStore::ExpandedStoreID() {
  static const auto id = VariableManager::Text(Variable::StoreIdExpanded);
  return id;
}
const std::string& ABTestPromotionalTypesOrder::ConfigID() {
  static const auto id = VariableManager::Text(Variable::PromotionalAreaConfig);
  return id;
}

template <class T>
static const T* FindIn(std::map<std::string, T> SpinWheelABTestConfig::*table, const std::string& id) {
  const auto& config = PlayFabManager::TitleData().spinWheelABTestConfig;
  if (!config || id.empty()) return nullptr;
  const auto found = ((*config).*table).find(id);
  return found == ((*config).*table).end() ? nullptr : &found->second;
}
const DailyWheelConfig* ABTestSpinWheel::GetABTestConfig() {
  return FindIn(&SpinWheelABTestConfig::dailyWheelConfig, VariableManager::Text(Variable::DailyWheelConfigId));
}
const WheelSectorData* ABTestSpinWheel::GetWheelSectorData(const std::string& sectorTableID) {
  return FindIn(&SpinWheelABTestConfig::sectorsData, sectorTableID);
}

int ABTestTutorialGameCount::GetTutorGamesNumber() {
  const int games = VariableManager::Int(Variable::TutorialGameCount);
  return games < 0 ? 1 : games;
}
bool ABTestTutorialGameCount::IsLastTutorialGame() {
  return StatisticsManager::TotalGameCount() == GetTutorGamesNumber();
}
bool ABTestTutorialGameCount::IsTutorialGamesEnded() {
  const int games = StatisticsManager::TotalGameCount();
  return games != 0 && games >= GetTutorGamesNumber();
}

std::pair<int, int> FTUEABTest::FTUEStartScoreCount(int defaultValue) {
  const int score = VariableManager::GetVariable(Variable::TutorialGameStartScoreCount, defaultValue);
  return score > 0 ? std::pair(score, score - 1) : std::pair(0, 0);
}

const std::vector<std::string>& AB_StoreDismissPromoOrder::GetVariable() {
  static const auto order = [] {
    std::string text = VariableManager::Text(Variable::StoreDismissPromoOrder);
    constexpr auto edges = " -.[]";
    text.erase(0, std::min(text.size(), text.find_first_not_of(edges)));
    text.erase(text.find_last_not_of(edges) + 1);
    std::erase(text, ' ');
    std::vector<std::string> names;
    for (size_t start = 0; !text.empty() && start <= text.size();) {
      const size_t comma = std::min(text.find(',', start), text.size());
      names.push_back(text.substr(start, comma - start));
      start = comma + 1;
    }
    return names;
  }();
  return order;
}
}
