#pragma once
#include "store/PurchaseManager.hpp"
#include "table/lobby/MainMenuCard.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
// Plays the mode, or goes on with its saved game.
class GameModeActiveButton : public GameModeButton {
 public:
  Ref<Button> playNow, resumeGame;
  Ref<Object> _subscriptionClub;
  FIELDS(GameModeButton, playNow, resumeGame, Optional(_subscriptionClub))

 private:
  void FirstFrame() override;
};

// Waits for the player's level.
class GameModeExpButton : public GameModeButton {
 public:
  Ref<Label> level;
  FIELDS(GameModeButton, level)

 private:
  void FirstFrame() override;
};

// Sells the mode for coins.
class GameModePurchaseButton : public GameModeButton {
 public:
  Ref<Button> purchaseButton;
  Ref<Label> price;
  Ref<Object> discount;
  FIELDS(GameModeButton, purchaseButton, price, Optional(discount))

 private:
  void FirstFrame() override;
  void Disabled() override;
  void ShowPrice();
  void Purchase();
  engine::Routine GiveUpLater(int attempt);
  void Offer(const CatalogItem* item);
  void Buy();
  std::function<void()> Enabler();
  std::string purchaseId;
  int attempts = 0;
  bool waits = false;  // for the catalogue
  Ref<ActivityOverlay> activityOverlay;
};

class GameModeSubscriptionButton : public GameModeButton {
  void FirstFrame() override;
};
}
