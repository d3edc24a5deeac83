#pragma once
#include "ads/AdManagerImpl.hpp"
#include "app/ItemTypes.hpp"
#include "app/NotificationName.hpp"
#include "base/event.hpp"
#include "ui/PresentableCanvas.hpp"
#include "ui/widgets/CountdownTimer.hpp"

namespace cribbage {
ENUMERATION(FreeStuffDialogResult, None, Coins, XP, OfferWall = 4, Dismissed = 8)
ENUMERATION(FreeStuffStuffDialogType, Legacy, OfferWall, NoOfferWall)
ENUMERATION(FreeButtonState, Initialized, Disabled, Activated, Available, Unavailable)

// Things to be had for a video.
class BaseFreeStoreCanvas : public PresentableCanvas {
 public:
  static constexpr NotificationName ON_DISMISS_FREE_STORE_EVENT{"OnDismissFreeStoreEventKey"};
  static BaseFreeStoreCanvas* LoadFromPrefab(const std::string& variant);  // "V2"; the usual one for an unknown one
  std::vector<std::function<void()>> CompletionHandler;
  void Dismiss() override;

  Ref<Button> close;
  FIELDS(PresentableCanvas, close)

 protected:
  virtual FreeStuffStuffDialogType DialogType() const { return FreeStuffStuffDialogType::Legacy; }
  virtual void UpdateButtons() {}
  void FirstFrame() override;
  void RegisterAction(FreeStuffDialogResult action) { _currentDialogResult |= int(action); }
  void Watch(FreeStuffDialogResult action, RewardType reward, int amount);

 private:
  void SendViewAnalytics() const;
  int _viewCount = 0, _currentDialogResult = 0;
};

// A length of double experience: had already, running, to be had, or only after the one before.
class FreeButton : public Component {
 public:
  using State = FreeButtonState;
  void SetState(State state);
  engine::Signal<> chosen;
  Ref<Object> disabled, activated, notAvailable;
  Ref<Button> available;
  Ref<CountdownTimer> left;
  FIELDS(Component, disabled, activated, available, notAvailable, left)

 private:
  void FirstFrame() override {
    available->clicked = [this] { chosen(); };
  }
  State m_state = State::Initialized;
};

class FreeStoreCanvas : public BaseFreeStoreCanvas {
 public:
  std::vector<Ref<FreeButton>> xpBonusButtons;
  Ref<Button> coinOfferButton, moreCoinOffersButton;
  FIELDS(BaseFreeStoreCanvas, xpBonusButtons, coinOfferButton, moreCoinOffersButton)

 protected:
  void FirstFrame() override;
  void UpdateButtons() override;
};

class FreeStoreCanvasV2 : public BaseFreeStoreCanvas {
 public:
  Ref<Button> coinsButton, xpBonusButton, offerWallButton;
  Ref<CountdownTimer> xpCountdownTimer;
  Ref<Object> xpDurationLabel, tapToDismissLabel, contentLayoutRoot, jobs;
  FIELDS(BaseFreeStoreCanvas, coinsButton, xpBonusButton, offerWallButton, xpCountdownTimer, xpDurationLabel,
         tapToDismissLabel, contentLayoutRoot, jobs)

 protected:
  FreeStuffStuffDialogType DialogType() const override;
  void FirstFrame() override;
  void UpdateButtons() override;
};
}
