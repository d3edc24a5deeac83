#include "goals/slots/ProgressionBuilder.hpp"

#include "app/records/Tasks.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/random.hpp"
#include "goals/slots/ActionProgressManager.hpp"
#include "goals/slots/FTUEProgressionSystemController.hpp"
#include "goals/slots/ProgressionCommands.hpp"
#include "progression/LeagueManager.hpp"

namespace cribbage {
Ptr<ProgressionData> ProgressionBuilder::CreateNewProgressionData(const std::string& version) {
  const auto* definition = ProgressionDefinitionOf(version);
  if (!definition) return ProgressionSystemLog::AddErrorLogic("Title data doesn't have " + version), nullptr;
  auto data = New<ProgressionData>();
  data->version = version, data->type = definition->type;
  data->totalStars = definition->startCurrency + 1;
  data->ResetByExpiredDate();
  GoalProgressionBuilder::CheckOnCorrectGoalsAmount(*data);
  return data;
}

void GoalProgressionBuilder::CheckOnCorrectGoalsAmount(ProgressionData& data) {
  const auto* definition = ProgressionDefinitionOf(data.version);
  for (size_t i = data.goalsProgression.size(); definition && i < definition->goals.size(); ++i)
    CreateNewGoalProgression(i, data);
}
void GoalProgressionBuilder::CreateNewGoalProgression(size_t index, ProgressionData& data) {
  const auto type = GetGoalType(ProgressionDefinitionOf(data.version)->goals.at(index));
  const auto* first = FTUEProgressionSystemController::CheckOnFTUEGoal(int(index));
  std::set<std::string> held;
  for (auto& slot : data.goalsProgression)
    if (slot->type == type) held.insert(slot->ID);
  auto slot = CreateGoalProgression(type, first ? *first : GetRandomGoal(type, held), data.version);
  if (index == data.goalsProgression.size()) return data.goalsProgression.push_back(std::move(slot));
  data.goalsProgression.at(index) = std::move(slot);
}
EnumGoalType GoalProgressionBuilder::GetGoalType(const std::string& text) {
  return Parse<EnumGoalType>(DrawnChoice(text));
}

static const std::vector<GoalDefinition>& CandidatesFor(EnumGoalType type) {
  const auto& all = *PlayFabManager::TitleData().goalDefinitions;
  if (const auto league = all.find(std::string(Name(LeagueManager::CurrentLeague()))); league != all.end())
    if (const auto own = league->second.find(type); own != league->second.end()) return own->second;
  return all.at("Default").at(type);
}
const GoalDefinition& GoalProgressionBuilder::GetRandomGoal(EnumGoalType goalType,
                                                            const std::set<std::string>& goalWithTheSameType) {
  constexpr int kDraws = 10;
  const auto& candidates = CandidatesFor(goalType);
  int total = 0;
  for (auto& goal : candidates) total += goal.weight;
  for (int i = 0; i < kDraws && total > 0; ++i) {
    int drawn = Rng().Range(0, total);
    for (auto& goal : candidates)
      if ((drawn -= goal.weight) < 0) {
        if (!goalWithTheSameType.contains(goal.ID)) return goal;
        break;
      }
  }
  for (auto& goal : candidates)
    if (!goalWithTheSameType.contains(goal.ID)) return goal;
  return candidates.front();
}

Ptr<GoalProgressionData> GoalProgressionBuilder::CreateGoalProgression(EnumGoalType type, const GoalDefinition& goal,
                                                                       const std::string& version) {
  const auto* definition = ProgressionDefinitionOf(version);
  auto slot = New<GoalProgressionData>();
  slot->type = type, slot->ID = goal.ID;
  slot->currencyReward =
      definition && definition->goalCurrency != 0 ? definition->goalCurrency : DefinitionOf(type).currency;
  RestoreCounter(*slot, goal.goal);
  slot->SkipPrice({}), slot->RefreshPrice({});
  return slot;
}
void GoalProgressionBuilder::RestoreCounter(GoalProgressionData& slot, const ActionProgressData& saved) {
  slot.actionProgression = ActionProgressManager::Instance().AddActionProgress(saved, true);
  if (!slot.actionProgression) throw std::invalid_argument(saved.action);
  if (slot.actionProgression->IsFinished())
    slot.state = slot.expiredDate == engine::Utc() ? EnumGoalState::complete : EnumGoalState::coolDown;
}
}
