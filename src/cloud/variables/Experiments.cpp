#include "cloud/variables/Experiments.hpp"

#include "progression/StatisticsManager.hpp"

namespace cribbage {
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
