#pragma once
#include "core/rules/Enums.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
struct GameModePrefab {
  GameMode gameMode{};
  std::string prefab;  // a view
};
std::string Read(const std::string& text, GameModePrefab& pair);  // "Classic ClassicActive"

// What a tap on a card of the lobby does; the card tells it its mode before its first frame.
class GameModeButton : public Component {
 public:
  GameMode gameMode{};
};

// A card of a strip arrives as if it were dealt, one after the other.
void DealIn(Object& card, int place);

// One way to play. Shows a face: to play, to wait for a level, or to buy.
class MainMenuCard : public Component {
 public:
  enum class State { Active, Purchasable, Subscribtion };
  GameMode gameMode{};
  std::vector<GameModePrefab> activePrefabs, expUnlockPrefabs, _subscriptionPrefabs;
  FIELDS(Component, activePrefabs, expUnlockPrefabs, _subscriptionPrefabs)
  State currentState() const;
  void CheckGameUnlockMode();

 protected:
  void FirstFrame() override;

 private:
  void SetExpModeCardState();
  void SetSubscriptionModeCardState();
  void ShowFace(const std::vector<GameModePrefab>& faces);
  Ref<Object> activeCard;
};
}
