#pragma once
#include "app/NotificationName.hpp"
#include "app/records/ItemInstance.hpp"
#include "app/records/PlayfabStore.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
class PresentableStore;

// A card that sells something for money.
class StoreItemButtonBase : public Component {
 public:
  static constexpr NotificationName PURCHASED_NOTIFICATION{"PurchasedNotificationKey"};  // its celebration is over
  std::string source;                                                                    // for the reports
  StoreItem storeItem;
  CatalogItem catalogItem;
  ItemInstance itemInstance;  // of an offer
  Ref<PresentableStore> presentableStore;
  Ref<Button> buy;
  Ref<Tap> goods;  // they can be touched, too
  FIELDS(Component, source, Optional(buy), Optional(goods))

  void PurchaseProduct() { PurchaseProduct(source, "StoreButton"); }
  virtual void PurchaseProduct(const std::string& source, const std::string& trigger);
  virtual void OnPurchased();
  virtual void ReloadData() {}
  int64_t RealMoneyPrice() const;  // in cents
  std::string PriceText() const;
  // What can be seen is shown, one kind after the other; `done` hears once.
  static void Celebrate(const CatalogItem& bought, std::function<void()> done);

 protected:
  void FirstFrame() override;
  void Disabled() override;
  void CloseStore();
};

class StoreItemButton : public StoreItemButtonBase {
 public:
  Ref<Label> costLabel, costLabelPro;
  FIELDS(StoreItemButtonBase, Optional(costLabel), Optional(costLabelPro))
  void ReloadData() override;
};
class NewStoreItemButton : public StoreItemButtonBase {
 public:
  Ref<Label> amountTextLabel, priceTextLabel;
  Ref<Object> best;                      // its ribbon
  const engine::Surface* lit = nullptr;  // behind the price, then
  FIELDS(StoreItemButtonBase, Optional(amountTextLabel), priceTextLabel, Optional(best), lit)
  void ReloadData() override;
  int64_t Coins() const;
  double CoinsForOne() const;  // of the currency on the button; 0 for anything but coins
  void ShowBestValue();
};
class NoAdsStoreItemButton : public StoreItemButton {
 public:
  void OnPurchased() override;
};
}
