#pragma once
#include <map>
#include <string>

#include "base/archive.hpp"
#include "core/rules/Enums.hpp"

// What players are asked to do, as the back end describes it.
namespace cribbage {
using TaskParameters = std::map<std::string, std::string>;

struct Challenge {
  static constexpr auto generatedParameterKey = "generated", originalIdKey = "originalId";
  std::string id, title, type;
  int chargeTime = 0;  // seconds; 0: it starts at once
  bool countDownDisabled = false, isFreeCharge = false;
  GameMode gameMode = GameMode::None;  // any
  TaskParameters parameters;
  bool isTemplate = false;  // others are made of it

  bool isGenerated() const { return parameters.contains(generatedParameterKey); }
  std::string originalId() const;
  Challenge Copy() const;  // without the switches
  void Fields(Archive& a);
};

ENUMERATION(EnumProgressType, daily, challenge)
ENUMERATION(EnumGoalType, session, day, bigDay)
ENUMERATION(DailyGoalType, None, Monetize, PhaseMelds, Melds, Points, Games)
struct DailyGoal {
  std::string identifier, title, type;
  int chargeTime = 0;
  GameMode gameMode = GameMode::None;
  TaskParameters parameters;
  DailyGoalType dailyGoalType{};
  std::string goalLength = "Unknown";
  int weight = 0;
  std::string originalId;

  int GetValueForN() const;  // drawn anew each time
  bool IsTemplate() const;
  void Fields(Archive& a);
};
// Goals by the id of their list, then by their category.
using GoalLists = std::map<std::string, std::map<DailyGoalType, std::vector<DailyGoal>>>;

// "20-40" or "3|5|8" become one of those numbers, large ones rounded up; anything else stays as it is.
std::string DrawnValue(const std::string& text);
std::string DrawnChoice(const std::string& text);  // one of those between the bars
}
