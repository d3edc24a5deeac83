#include "progression/social/FTUELoginButtonSorter.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/logs/EventLogs.hpp"
#include "base/random.hpp"
#include "base/text.hpp"
#include "cloud/variables/Experiments.hpp"

namespace cribbage {
REGISTER(CardSorterObject)
REGISTER(FTUELoginButtonSorter)

void FTUELoginButtonSorter::Created() {
  for (auto* button : Owner().GetAllInChildren<CardSorterObject>(true)) cardSorterObjects.emplace_back(*button);
  Sort(UITestVariableHolder::LoginButtonPlacementSortOrderId());
}
void FTUELoginButtonSorter::Sort(const std::string& order) {
  orderResult.clear();
  if (order == RANDOM) return SetSortingRandom();
  const auto parts = base::Split(order, ',');
  if (parts.size() != 3) return PlaceAll();
  for (auto& part : parts)
    for (auto& button : cardSorterObjects)
      if (button->sortId == part) Place(*button);
}
void FTUELoginButtonSorter::SetSortingRandom() {
  for (size_t i = 0; i + 1 < cardSorterObjects.size(); ++i)
    std::swap(cardSorterObjects[i], cardSorterObjects[size_t(Rng().Range(int(i), int(cardSorterObjects.size())))]);
  PlaceAll();
}
void FTUELoginButtonSorter::PlaceAll() {
  for (auto& button : cardSorterObjects) Place(*button);
}
void FTUELoginButtonSorter::Place(CardSorterObject& button) {
  button.Owner().MoveTo(Owner().Children().size() - 1);
  orderResult.push_back(button.sortId);
}

void FTUELoginButtonSorter::ButtonLoginPress(const std::string& buttonId) const {
  static constexpr const char* orders[] = {"Guest,Apple,Facebook", "Guest,Facebook,Apple", "Apple,Facebook,Guest",
                                           "Apple,Guest,Facebook", "Facebook,Guest,Apple", "Facebook,Apple,Guest"};
  const auto order = fmt::format("{}", fmt::join(orderResult, ","));
  LogUtils::Log(order, "red");
  const auto found = std::find(std::begin(orders), std::end(orders), order);
  if (found != std::end(orders))
    AnalyticsManager::FTUE_LoginButtonOrder(fmt::format("FTUE_FirstLoginResult_Order{}", found - orders), buttonId);
}
void FTUELoginButtonSorter::DebugSetShuffleButton() {
  if (auto* sorter = engine::TheWorld().FindFirst<FTUELoginButtonSorter>()) sorter->SetSortingRandom();
}
}
