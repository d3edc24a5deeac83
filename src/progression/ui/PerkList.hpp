#pragma once
#include "progression/PerkManager.hpp"
#include "ui/widgets/CountdownTimer.hpp"

namespace cribbage {
// An advantage that still lasts, and for how long.
class PerkPopper : public Component {
 public:
  Ptr<ActivePerk> activePerk;
  Ref<CountdownTimer> countdownTimer;
  FIELDS(Component, countdownTimer)

 private:
  void FirstFrame() override;
};

// The player's advantages, below each other; on the main menu they are not shown.
class PerkListController : public Component {
 public:
  bool includeTimerDiscounts = true, includeMugginsOffer = true, includeShotgunOffer = true;
  engine::View xpBonusPrefab, instantCompleteDiscountPrefab, mugginsDiscountPrefab, shotgunDiscountPrefab;
  float scaleSize = 1;
  FIELDS(Component, includeTimerDiscounts, includeMugginsOffer, includeShotgunOffer, xpBonusPrefab,
         instantCompleteDiscountPrefab, mugginsDiscountPrefab, shotgunDiscountPrefab, scaleSize)
  void LoadPerk(const Ptr<ActivePerk>& activePerk);
  bool HasActiveXPPerk() const;

 private:
  void FirstFrame() override;
  void LoadPerks();
  std::vector<Ref<PerkPopper>> loadedPerks;
};

// The time that one certain perk still has.
class PerkTimer : public Component {
 public:
  std::string perkId;
  FIELDS(Component, perkId)

 private:
  void Created() override;
  void Enabled() override;
};
}
