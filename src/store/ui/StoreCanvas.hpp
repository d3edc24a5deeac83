#pragma once
#include "store/ui/StoreItemButtonBase.hpp"
#include "store/ui/StoreLoader.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// A screen with goods for money.
class PresentableStore : public PresentableCanvas {
 public:
  Ref<Object> container;
  Ref<Button> close;
  std::string storeIdentifier;     // for the reports of offers
  bool isUseSpecialOffer = false;  // the offers of the day stand in front
  FIELDS(PresentableCanvas, container, close, storeIdentifier, isUseSpecialOffer)
  void TrackPurchaseHasBeenMade() { _purchaseHasBeenMade = true; }
  void Dismiss() override;

 protected:
  virtual std::string_view StoreTypeForAnalytics() const = 0;
  void FirstFrame() override;
  virtual void LoadStoreItems(std::function<void()> handler) = 0;
  virtual void LoadSpecialOffers(const std::vector<ItemInstance>& offers, std::function<void()> handler) = 0;
  std::vector<Ref<StoreItemButtonBase>> storeItemButtons, storeSpecialOfferButtons;
  bool _purchaseHasBeenMade = false;

 private:
  void Reorder();
  bool specialOffersLoaded = false, storeItemsLoaded = false;
};

// The main store.
class StoreCanvas : public PresentableStore {
 public:
  static inline bool isExtendedState = false;  // the larger one, with bundles
  static void Show(std::function<void()> handler, bool isExtended);
  static std::string GetMainStoreIdentifier();
  void Dismiss() override;
  StoreModels storeDataModel;

 protected:
  std::string_view StoreTypeForAnalytics() const override { return "mainStore"; }
  void LoadStoreItems(std::function<void()> handler) override;
  void LoadSpecialOffers(const std::vector<ItemInstance>& offers, std::function<void()> handler) override;
  void MarkBestValue();
  StoreItemButtonBase* LoadStoreItemButton(const StorePlayFabDataModel& model);  // null for one without a card
  void Sample() override { Show({"tiny", "small", "medium", "large", "jumbo"}); }
  void Show(std::initializer_list<const char*> coins);  // as an example

 private:
  static void LoadStore(const StoreModels& items, std::function<void()> handler);
};

// What the card of a store's item is made of; empty, with a line in the log, when nothing is.
std::string StoreCardView(const StoreItem& item);

// Coins are missing for something.
class QuickStoreCanvas : public StoreCanvas {
 public:
  static void Show(const std::string& trigger, const std::string& message, std::function<void()> handler);
  void Dismiss() override;
  Ref<Label> titleLabel;
  FIELDS(StoreCanvas, titleLabel)

 protected:
  std::string_view StoreTypeForAnalytics() const override { return "quickStore"; }
  void FirstFrame() override;
  void LoadStoreItems(std::function<void()> handler) override;
  void Sample() override { StoreCanvas::Show({"small", "medium", "large"}); }

 private:
  std::string trigger, message;
  std::optional<std::string> item;  // bought while it is open
};
}
