#pragma once
#include "core/rules/Enums.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
class PurchaseSuccessItem : public Component {
 public:
  Ref<Picture> image;
  FIELDS(Component, image)
  void SetSprite(const std::string& sprite);  // empty: its picture doesn't show
};

// What was bought stands in its own light for a moment, then goes where it belongs.
class PurchaseSuccessDialog : public PresentableCanvas {
 public:
  using Handler = std::function<void(bool)>;
  // The handler hears once, however the dialog ends.
  static void Show(const std::string& sprite, QuickStoreType storeType, int count, Handler handler);
  // The same for coins that are in the balance already: the purse doesn't show them before they have flown there.
  static void ShowCoins(int coins, Handler handler);
  void StartAnimation() { startAnimation = true; }
  void Dismiss() override;

  Ref<Object> itemSpawnLocation, coins;
  float itemMoveDuration = .25f;
  FIELDS(PresentableCanvas, itemSpawnLocation, coins, itemMoveDuration, &PurchaseSuccessDialog::Dismiss)

 protected:
  void FirstFrame() override;
  void Gone() override;
  void Sample() override { itemPrefab = "BoughtCoins"; }

 private:
  static PurchaseSuccessDialog& OpenFor(QuickStoreType storeType, const std::string& sprite, Handler handler);
  engine::Routine Celebrate();
  void Answer();
  Handler answer;
  std::string itemPrefab, sprite;
  PowerupType powerupType{};
  int heldBack = 0;  // coins
  bool startAnimation = false;
};
}
