#include "progression/ui/PerkList.hpp"

#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/StartArguments.hpp"
#include "core/rules/GameConfiguration.hpp"

namespace cribbage {
REGISTER(PerkPopper)
REGISTER(PerkListController)
REGISTER(PerkTimer)
SCREEN(perks, "the opponents, with an hour of double experience") {
  PerkManager::ActivatePerk("perk.xp.hour");
  AppController::ShowConfiguration(GameConfiguration(GameMode::Classic));
}

void PerkPopper::FirstFrame() {
  if (!activePerk) return;
  countdownTimer->SetTimeRemaining(activePerk->expiryDate - engine::TheClock().UtcNow());
  NotificationManager::AddObserver(
      this, PerkManager::PerkExpiryChangedNotification, [this](const Notification& posted) {
        if (auto* changed = posted.Data<ActivePerk>(); changed == activePerk.get())
          countdownTimer->SetTimeRemaining(activePerk->expiryDate - engine::TheClock().UtcNow());
      });
  NotificationManager::AddObserver(this, PerkManager::PerkExpiredNotification, [this](const Notification& posted) {
    if (auto* perk = posted.Data<Perk>(); perk && perk->id == activePerk->perkId) Owner().Destroy();
  });
}

void PerkListController::FirstFrame() {
  LoadPerks();
  NotificationManager::AddObserver(this, AppController::PlayerChangedNotification, &PerkListController::LoadPerks);
  NotificationManager::AddObserver(this, PerkManager::PerkCreatedNotification, [this](const Notification& posted) {
    if (auto* perk = posted.Data<Perk>()) LoadPerk(PerkManager::ActivePerkWithId(perk->id));
  });
}
void PerkListController::LoadPerks() {
  for (auto& former : std::exchange(loadedPerks, {}))
    if (former) former->Owner().Destroy();
  for (auto& active : PerkManager::ActivePerks())
    if (includeTimerDiscounts || !active->Perk() || active->Perk()->type != PerkType::InstantCompleteDiscount)
      LoadPerk(active);
}
bool PerkListController::HasActiveXPPerk() const {
  return std::any_of(loadedPerks.begin(), loadedPerks.end(), [](auto& popper) {
    return popper && popper->activePerk->Perk() && popper->activePerk->Perk()->type == PerkType::XP;
  });
}
void PerkListController::LoadPerk(const Ptr<ActivePerk>& activePerk) {
  const Perk* perk = activePerk ? activePerk->Perk() : nullptr;
  if (!perk || AppController::State() == ApplicationState::MainMenu) return;
  const auto prefab = [&]() -> std::string {
    switch (perk->type) {
      case PerkType::InstantCompleteDiscount: return instantCompleteDiscountPrefab.name;
      case PerkType::XP: return HasActiveXPPerk() ? "" : xpBonusPrefab.name;
      case PerkType::GameTypeDiscount:
        if (perk->GameMode() == GameMode::Muggins && includeMugginsOffer) return mugginsDiscountPrefab.name;
        if (perk->GameMode() == GameMode::Shotgun && includeShotgunOffer) return shotgunDiscountPrefab.name;
        return "";
      default: return "";
    }
  }();
  if (prefab.empty()) return;
  auto& popper = engine::Make<PerkPopper>(prefab, Owner());
  popper.activePerk = activePerk;
  popper.Owner().scale *= scaleSize;
  loadedPerks.emplace_back(popper);
}

void PerkTimer::Created() {
  NotificationManager::AddObserver(this, PerkManager::PerkExpiryChangedNotification,
                                   [this](const Notification& posted) {
                                     if (auto* active = posted.Data<ActivePerk>(); active && active->perkId == perkId)
                                       Enabled();
                                   });
}
void PerkTimer::Enabled() {
  if (const auto active = PerkManager::ActivePerkWithId(perkId))
    Owner().Get<CountdownTimer>()->SetTimeRemaining(active->expiryDate - engine::TheClock().UtcNow());
}
}
