#pragma once
#include "store/QuickStoreConfig.hpp"
#include "store/ui/StoreLoader.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
class QuickStoreDialogV2Item;

// A small store of anything for coins: the tickets.
class QuickStoreDialogV2 : public PresentableCanvas {
 public:
  static void ShowStore(QuickStoreType storeType, const std::string& titleText, std::function<void()> handler);
  void Purchased(const QuickStoreDialogV2Item& item, int count, bool closeAfterPurchase);
  QuickStoreType StoreType() const { return _storeConfig.storeType; }
  void SetInteractable(bool on) { canvasGroup->interactable = on; }

  Ref<Object> container;
  Ref<Label> topTitleText;
  Ref<engine::Group> topTitleCanvasGroup;
  Ref<Button> close;
  FIELDS(PresentableCanvas, container, topTitleText, topTitleCanvasGroup, close)

 protected:
  void FirstFrame() override;
  void Sample() override;

 private:
  StoreConfig _storeConfig;
  StoreModels _storeDataModel;
};

class QuickStoreDialogV2Item : public Component {
 public:
  std::string StoreId;
  cribbage::StoreItem StoreItem;
  Ref<Label> costLabel;
  Ref<Button> mainButton;
  Ref<Picture> mainIcon;
  FIELDS(Component, Optional(costLabel), Optional(mainButton), mainIcon)
  Event<const std::string&> PurchaseCompleted;  // with an error or none
  const std::string& ProductSprite() const { return mainIcon->art.name; }

 private:
  void FirstFrame() override;
  void PurchaseProduct();
  Ref<QuickStoreDialogV2> _quickStoreDialog;
};
// Reports each attempt to buy tickets.
class TicketPurchaseAnalyticsTracker : public Component {
  void Enabled() override;
  void Disabled() override { subscription.Drop(); }
  Subscription subscription;
};

class TicketsStoreHUDButton : public Component {
  void FirstFrame() override;
  void OpenStore();
};

// Tickets don't run out any more.
class FreeTicketsRestoreButton : public Component {
 public:
  std::vector<Ref<Object>> availableObjects, chargingObjects, fullObjects;
  Ref<engine::Group> ticketUnavailableCanvasGroup;
  Ref<Label> chargingTimerLabel;
  FIELDS(Component, availableObjects, chargingObjects, fullObjects, ticketUnavailableCanvasGroup,
         Optional(chargingTimerLabel))
  void RestoreTickets();

 private:
  void FirstFrame() override;
  void ShowFull();
};

ENUMERATION(FreeStuffStuffDialogType, Legacy, OfferWall, NoOfferWall)
struct FreeStuffStoreTypeExtensions {
  static const char* Identifier(FreeStuffStuffDialogType type);
};
}
