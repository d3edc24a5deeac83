#pragma once
#include "store/PurchaseManager.hpp"
#include "table/lobby/DifficultyCard.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
struct Notification;

// A tap begins a game against this league.
class DifficultyActiveButton : public DifficultyButton {
 public:
  bool isNew = false;
  Ref<Object> xpBanner, spark;
  Ref<Label> xpBannerBonusText, winLabel, lossLabel;
  FIELDS(DifficultyButton, xpBanner, spark, xpBannerBonusText, winLabel, lossLabel)
  void Remove(std::function<void()> handler) override { RemoveWith("Trig-Shrink", std::move(handler)); }

 private:
  void FirstFrame() override;
};

class DifficultyLockedButton : public DifficultyButton {
 public:
  void Remove(std::function<void()> handler) override { RemoveWith("Trig-Unlock", std::move(handler)); }
};

// The next league: what is missing for it can be bought.
class DifficultyPurchaseCard : public DifficultyButton {
 public:
  bool unlocked = false;  // it takes the place of an earlier face
  Ref<Label> costLabel, medalStatusLabel;
  float duration = .15f, scale = 1.25f;
  FIELDS(DifficultyButton, costLabel, medalStatusLabel, duration, scale)
  void Remove(std::function<void()> handler) override { RemoveWith("Trig-Reveal", std::move(handler)); }

 private:
  void FirstFrame() override;
  void LoadItem();
  void ShowMedals(int remaining);
  void ShowCost();
  void OnProgress(const Notification& notification);
  void HandleClick();
  void Buy();
  std::optional<CatalogItem> purchaseItem;
  Ref<ActionBlockerOverlay> overlay;
  bool animationUnlock = false;
};
}
