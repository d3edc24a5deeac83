#pragma once
#include "store/PurchaseManager.hpp"
#include "table/lobby/MainMenuCard.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
// Plays the mode, or goes on with its saved game.
class GameModeActiveButton : public GameModeButton {
 public:
  Ref<Object> playNow, resumeGame;  // one of them shows, with its button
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

// Sells a mode for coins.
class GameModeSale : public GameModeButton {
 public:
  Ref<Button> purchaseButton;
  Ref<Label> price;
  Ref<Object> discount;
  FIELDS(GameModeButton, purchaseButton, price, Optional(discount))

 protected:
  void FirstFrame() override;
  virtual void Purchase() = 0;
  virtual void Bought() {}  // the card of the mode hears of it by itself
  void Offer(const CatalogItem& item, std::string_view missingCoins, const std::function<void()>& declined);
  std::string purchaseId;

 private:
  void ShowPrice();
  void Buy(const std::function<void()>& failed);
};

// On the face of a mode's card; patient with a slow catalogue.
class GameModePurchaseButton : public GameModeSale {
  void Disabled() override;
  void Purchase() override;
  void OnItem(const CatalogItem* item);
  engine::Routine GiveUpLater();
  bool StopWaiting();  // false when nobody waits any more
  std::function<void()> Enabler();
  engine::RoutineHandle patience;
  Ref<ActivityOverlay> activityOverlay;  // while the catalogue has not answered
};

// A card of its own, gone once the mode is bought.
class BuyNowMenuCard : public GameModeSale {
 public:
  FIELDS(GameModeSale, gameMode)

 private:
  void Purchase() override;
  void Bought() override { Owner().Destroy(); }
};

class GameModeSubscriptionButton : public GameModeButton {
  void FirstFrame() override;
};
}
