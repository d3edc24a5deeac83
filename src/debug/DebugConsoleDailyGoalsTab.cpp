#include "app/utils/TextFormat.hpp"
#include "debug/TabPanel.hpp"
#include "goals/DailyGoalManager.hpp"
#include "goals/TemporaryGoalManager.hpp"

namespace cribbage {
using Goals = DailyGoalManager;

static ActiveDailyGoal& RunningGoal() {
  if (const auto goal = Goals::activeDailyGoal()) return *goal;
  throw std::runtime_error("no daily goal is running");
}
static std::vector<const DailyGoal*> AllDailyGoals() {
  return Goals::Shared() ? Goals::Shared()->Goals() : std::vector<const DailyGoal*>();
}

// The running daily goal, and any other instead.
class DebugConsoleDailyGoalsTab : public TabPanel {
 public:
  void RunCycleTest();
  void CompleteGoal() { RunningGoal().CompleteProgress(); }
  void ResetGoalProgress() { RunningGoal().ResetProgress(); }
  void CompleteRecharge() { RunningGoal().CompleteRechargeWithDelay(5); }
  void ExpireGoal() { RunningGoal().expirationTimeStamp = engine::TheClock().UtcNow(); }
  FIELDS(TabPanel, &DebugConsoleDailyGoalsTab::RunCycleTest, &DebugConsoleDailyGoalsTab::CompleteGoal,
         &DebugConsoleDailyGoalsTab::ResetGoalProgress, &DebugConsoleDailyGoalsTab::CompleteRecharge,
         &DebugConsoleDailyGoalsTab::ExpireGoal)
};
REGISTER(DebugConsoleDailyGoalsTab)

// By their ids: each goal that begins may bring new title data with it.
void DebugConsoleDailyGoalsTab::RunCycleTest() {
  std::vector<std::string> ids;
  for (auto* goal : AllDailyGoals()) ids.push_back(goal->identifier);
  for (auto& id : ids) {
    const auto* goal = Goals::GoalById(id);
    if (!goal) continue;
    Goals::Shared()->ActivateGoal(*goal);
    const auto& active = RunningGoal();
    if (active.identifier != id)
      LogError("Active daily goal {} does not match expected value {}", active.identifier, id);
    LogInfo("n={}; ", active.n);
  }
}

class DailyGoalButtonLoader : public Component {
 public:
  engine::View buttonPrefab;
  FIELDS(Component, buttonPrefab)

 private:
  void FirstFrame() override {
    for (auto* goal : AllDailyGoals()) {
      auto& key = engine::Make<Button>(buttonPrefab.name, Owner());
      key.SetText(goal->identifier);
      key.clicked = [id = goal->identifier] {
        if (const auto* chosen = Goals::GoalById(id)) Goals::Shared()->ActivateGoal(*chosen);
      };
    }
  }
};
REGISTER(DailyGoalButtonLoader)

namespace {
std::string StateOf(const ActiveDailyGoal* goal) {
  if (!goal) return "No Goal";
  switch (goal->state) {
    case GoalState::Charging: {
      const std::chrono::duration<double> left = goal->availableTimeStamp - engine::TheClock().UtcNow();
      return FormatText("{0:N0}", {left.count()});
    }
    case GoalState::Started: return "Started";
    case GoalState::Completed: return "Completed";
    case GoalState::Collected: return "Collected";
    default: return "Unknown";
  }
}
// About once a second.
class GoalStateLabel : public Component {
  void Frame() final {
    if (accumulator < 1) {
      accumulator += engine::TheClock().Delta();
      return;
    }
    accumulator = 0;
    auto* label = Owner().Find("Value")->Get<Label>();
    const auto text = StateOf(Goal().get());
    if (label->text != text) label->text = text;
  }
  virtual Ptr<ActiveDailyGoal> Goal() const = 0;
  double accumulator = 1;
};
}
class DailyGoalChargingTimerLabel : public GoalStateLabel {
  Ptr<ActiveDailyGoal> Goal() const override { return Goals::activeDailyGoal(); }
};
class TemporaryGoalChargingTimerLabel : public GoalStateLabel {
  Ptr<ActiveDailyGoal> Goal() const override { return TemporaryGoalManager::activeTemporaryGoal(); }
};
REGISTER(DailyGoalChargingTimerLabel)
REGISTER(TemporaryGoalChargingTimerLabel)
}
