#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
struct CardSorterObject : Component {
  std::string sortId;  // "Guest", "Apple", "Facebook"
  FIELDS(Component, sortId)
};

// Orders the logins of the first screen as an experiment wants, and reports which one a new player takes.
class FTUELoginButtonSorter : public Component {
 public:
  static constexpr auto RANDOM = "Random", DEFAULT = "Default";
  void ButtonLoginPress(const std::string& buttonId) const;
  void SetSortingRandom();
  static void DebugSetShuffleButton();
  void Sort(const std::string& order);

 private:
  void Created() override;
  void Place(CardSorterObject& button);
  void PlaceAll();
  std::vector<Ref<CardSorterObject>> cardSorterObjects;
  std::vector<std::string> orderResult;
};
}
