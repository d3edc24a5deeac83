#include "app/records/Tasks.hpp"

#include "base/random.hpp"
#include "base/text.hpp"

namespace cribbage {
std::string Challenge::originalId() const {
  const auto original = parameters.find(originalIdKey);
  return original == parameters.end() ? id : original->second;
}
Challenge Challenge::Copy() const {
  return {
      .id = id, .title = title, .type = type, .chargeTime = chargeTime, .gameMode = gameMode, .parameters = parameters};
}
void Challenge::Fields(Archive& a) {
  a("id", id), a("title", title), a("type", type), a("chargeTime", chargeTime);
  a("countDownDisabled", countDownDisabled), a("isFreeCharge", isFreeCharge), a("gameMode", gameMode);
  a("parameters", parameters);
}

int DailyGoal::GetValueForN() const { return std::stoi(DrawnValue(parameters.at("n"))); }
bool DailyGoal::IsTemplate() const { return parameters.at("n").find_first_of("|-") != std::string::npos; }
void DailyGoal::Fields(Archive& a) {
  a("identifier", identifier), a("title", title), a("type", type), a("chargeTime", chargeTime);
  a("gameMode", gameMode), a("parameters", parameters), a("dailyGoalType", dailyGoalType);
  a("goalLength", goalLength), a("weight", weight), a("originalId", originalId);
}

static int RoundedUp(int number) {
  const int step = number >= 100 ? 10 : number >= 10 ? 5 : 1;
  return (number + step - 1) / step * step;
}
std::string DrawnValue(const std::string& text) {
  if (const auto dash = text.find('-'); dash != text.npos)
    return std::to_string(RoundedUp(Rng().Range(std::stoi(text), std::stoi(text.substr(dash + 1)) + 1)));
  return text.find('|') == text.npos ? text : DrawnChoice(text);
}
std::string DrawnChoice(const std::string& text) {
  const auto choices = base::Split(text, '|');
  return choices[size_t(Rng().Range(0, int(choices.size())))];
}
}
