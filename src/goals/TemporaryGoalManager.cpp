#include "goals/TemporaryGoalManager.hpp"

#include "app/NotificationManager.hpp"
#include "app/records/TitleData.hpp"
#include "app/utils/DateUtils.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "goals/DailyGoalManager.hpp"

namespace cribbage {
using Settings = LocalUserSettings;

static std::string Stepped(const std::string& current, int step) {
  static const std::vector<std::string> difficulties{GoalDifficultyUtil::FirstDifficulty, "Medium", "Long",
                                                     "ExtraLong"};
  const auto found = std::find(difficulties.begin(), difficulties.end(), current);
  if (found == difficulties.end()) return GoalDifficultyUtil::FirstDifficulty;
  const int last = int(difficulties.size()) - 1;
  return difficulties[size_t(std::clamp(int(found - difficulties.begin()) + step, 0, last))];
}
std::string GoalDifficultyUtil::DifficultyUp(const std::string& current) { return Stepped(current, 1); }
std::string GoalDifficultyUtil::DifficultyDown(const std::string& current) { return Stepped(current, -1); }

namespace {
// One length more than the daily goal.
class SecondDailyGoalType : public ITemporaryGoalType {
  EnumTemporaryGoalType TemporaryGoalType() const override { return EnumTemporaryGoalType::secondDaily; }
  const GoalLists& AllTemporaryGoals() const override { return DailyGoalManager::AllDailyGoals(); }
  std::string TemporaryGoalListId() const override {
    return GoalDifficultyUtil::DifficultyUp(DailyGoalManager::DailyGoalListId());
  }
  engine::Local NexGoalTime() const override {
    return DateUtils::TomorrowAtTime(PlayFabManager::clientConfig().goalConfig.newGoalTime);
  }
};

// Each week harder than the last one collected, or easier than the last one missed.
class WeeklyGoalType : public ITemporaryGoalType {
 public:
  WeeklyGoalType() {
    NotificationManager::AddObserver(this, TemporaryGoalManager::GoalExpiredNotification, [this] {
      Settings::WeeklyGoalDifficulty.Set(GoalDifficultyUtil::DifficultyDown(TemporaryGoalListId()));
    });
  }

 private:
  EnumTemporaryGoalType TemporaryGoalType() const override { return EnumTemporaryGoalType::weekly; }
  const GoalLists& AllTemporaryGoals() const override { return *PlayFabManager::TitleData().weeklyGoals; }
  std::string TemporaryGoalListId() const override {
    return Settings::WeeklyGoalDifficulty.Get().value_or(GoalDifficultyUtil::FirstDifficulty);
  }
  engine::Local NexGoalTime() const override {
    const auto& config = PlayFabManager::clientConfig().weeklyConfig;
    return DateUtils::NextWeekDayAtTime(config.newGoalTime, config.newGoalDay);
  }
  void CollectActivateGoal() override {
    Settings::WeeklyGoalDifficulty.Set(GoalDifficultyUtil::DifficultyUp(TemporaryGoalListId()));
  }
};
}

TemporaryGoalManager::TemporaryGoalManager()
    : GoalService(Settings::ActiveTemporaryGoal, Settings::LastActiveTemporaryGoal) {}

void TemporaryGoalManager::ActivateGoalSystem() {
  if (VariableManager::GetVariable(ABTestPredefinedVariable::SecondDailyGoalEnabled, false))
    temporaryGoalType = std::make_unique<SecondDailyGoalType>();
  else if (VariableManager::GetVariable(ABTestPredefinedVariable::WeeklyDailyGoalEnabled, false))
    temporaryGoalType = std::make_unique<WeeklyGoalType>();
  IsActivated = bool(temporaryGoalType);
  if (IsActivated) GoalKeeper::ActivateGoalSystem();
}
EnumTemporaryGoalType TemporaryGoalManager::TemporaryGoalType() {
  return IsAnyTemporatyGoalTypeActive() ? Shared()->temporaryGoalType->TemporaryGoalType()
                                        : EnumTemporaryGoalType::secondDaily;
}
std::string TemporaryGoalManager::TemporaryGoalListId() {
  return IsAnyTemporatyGoalTypeActive() ? Shared()->ListId() : std::string();
}

Ptr<ActiveDailyGoal> TemporaryGoalManager::NewGoal(const DailyGoal& goal, const Ptr<ActiveDailyGoal>& previous) {
  return TemporaryActiveGoal::CreateActiveGoal(goal, previous);
}
std::vector<DailyGoalType> TemporaryGoalManager::TypesToAvoid() {
  auto types = GoalKeeper::TypesToAvoid();
  const auto daily = DailyGoalManager::activeDailyGoal();
  if (const auto* definition = daily ? daily->goal() : nullptr) types.push_back(definition->dailyGoalType);
  return types;
}
}
