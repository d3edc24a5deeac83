#pragma once
#include "app/records/PlayfabStore.hpp"
#include "store/QuickStoreConfig.hpp"
#include "ui/PopupManager.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
class QuickStorePurchaseButton;

// Packs of one power-up, for coins.
class QuickStoreDialog : public PresentableCanvas {
 public:
  using Handler = std::function<void(bool)>;  // hears false once it is closed, whatever was bought
  static void ShowStore(PowerupType type, Handler handler);
  static void ShowStore(QuickStoreType type, Handler handler);
  // For a game that goes on afterwards: opens by itself when nothing is left, if the variables want it.
  static WaitForDialogResult ShowStoreDialog(PowerupType type);
  static void ShowLowBallance(PowerupType type);
  static bool IsOpen() { return openDialogs > 0; }  // until the end of the frame in which it closes
  static void SetMinBalanceCount(int count) { minBalanceCountForAutoShow = count; }

  void Purchased(const QuickStorePurchaseButton& card, int items);
  void TrackPurchaseHasBeenMade() { _purchaseHasBeenMade = true; }
  QuickStoreType StoreType() const { return storeConfig.storeType; }
  void SetInteractable(bool on) { canvasGroup->interactable = on; }
  void Dismiss() override;  // by the player
  void Dismiss(bool dismissFromStore);

  Ref<Object> container;
  Ref<Label> topTitleText;
  Ref<engine::Group> topTitleCanvasGroup;
  Ref<Button> close;
  FIELDS(PresentableCanvas, container, topTitleText, topTitleCanvasGroup, close)

 protected:
  void Created() override;
  void FirstFrame() override;
  void Gone() override;
  void Sample() override;

 private:
  static QuickStoreDialog* Open(const StoreConfig& config, const std::string& storeId, const char* complaint,
                                Handler& handler);
  static void Show(const StoreConfig* config, Handler handler);
  static bool TryAutoShow(PowerupType type, Handler handler);
  std::string_view StoreTypeForAnalytics() const { return Name(storeConfig.powerUpType); }
  void Load();
  void Fail();
  void Report(const char* result);
  void Answer();
  Handler handler;
  StoreConfig storeConfig;
  std::string storeIdentifier;
  bool _purchaseHasBeenMade = false, isLowBalance = false, isOpened = false;
  static inline int minBalanceCountForAutoShow = 0, openDialogs = 0;
  static inline bool _dismissOffersShowed = false;
};

// The title of a quick store appears once its goods are there.
engine::Routine FadeTitleIn(Ref<engine::Group> title);

class QuickStorePurchaseButton : public Component {
 public:
  std::string storeId, sprite;
  StoreItem storeItem;
  bool isBestValue = false;
  float bulk = 1;  // larger packs look larger
  Ref<Object> valueBanner;
  Ref<Label> titleLabel, descriptionLabel, costLabel;
  Ref<Button> button;
  Ref<Picture> itemImage;
  FIELDS(Component, isBestValue, valueBanner, titleLabel, descriptionLabel, costLabel, button, itemImage)

 private:
  void FirstFrame() override;
  void PurchaseProduct();
  Ref<QuickStoreDialog> dialog;
};

// The same in the queue of popups.
class QuickStoreController : public IUIPopup {
 public:
  explicit QuickStoreController(PowerupType type) : _powerupType(type) {}
  bool IsMainPriority() const override { return isMainPriority; }
  int GetPriority() const override { return 6; }
  void Initialize(IUIPopupManager& manager) override { manager.SetPopupWaitList(this); }
  std::optional<WaitForDialogResult> ShowPopup() override;
  bool isMainPriority = false;

 private:
  PowerupType _powerupType;
};
}
