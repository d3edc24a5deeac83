/*
 * Spends the player's power-ups, which are items in PlayFab. UsePowerup holds a Decision from the
 * call until the answer to ConsumeItem, and IsUsing reports true meanwhile. After a success the
 * new balance goes to observers, then the event and analytics follow, and the handler comes last.
 */
#include "progression/PowerupManager.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/ItemTypes.hpp"
#include "app/NotificationManager.hpp"
#include "app/PlayerData.hpp"
#include "backend/PlayFabManager.hpp"
#include "progression/UnlockManager.hpp"

namespace cribbage {
static const std::map<PowerupType, std::string> powerupItems = {{PowerupType::Undo, "powerup.undo"},
                                                                {PowerupType::GoldenHand, "golden.hand"},
                                                                {PowerupType::PointDoubler, "powerup.pointDoubler"},
                                                                {PowerupType::DiscardHint, "powerup.discardHint"},
                                                                {PowerupType::MoveHint, "powerup.moveHint"}};
namespace {
struct Decisions {
  // A count rather than a flag, since several Decisions may overlap.
  int running = 0;
};
}
const std::string& PowerupManager::ItemId(PowerupType type) { return powerupItems.at(type); }
int PowerupManager::GetBalance(PowerupType type) { return PlayFabManager::GetItemBalance(ItemId(type)); }
bool PowerupManager::IsUnlocked(PowerupType type) {
  // The cast needs both enumerations to have equal values for the same power-up; MoveHint goes by
  // its id instead.
  return type == PowerupType::MoveHint ? UnlockManager::IsUnlockedByID("locked.moveHint")
                                       : UnlockManager::IsUnlocked(UnlockType(type));
}
bool PowerupManager::IsUsing() { return PlayerData::Of<Decisions>().running > 0; }

NotificationName PowerupManager::BalanceUpdatedNotification(PowerupType type) {
  // Built once, on the first call; Undo becomes "UndoBalanceUpdated".
  static const auto names = [] {
    std::map<PowerupType, std::string> texts;
    for (auto& [known, item] : powerupItems) texts[known] = std::string(Name(known)) + "BalanceUpdated";
    return texts;
  }();
  return NotificationName(names.at(type));
}
void PowerupManager::GiveBack(PowerupType type) { PlayFabManager::GiveBackUse(ItemId(type)); }

Decision::Decision() { ++PlayerData::Of<Decisions>().running; }
Decision::~Decision() {
  auto& running = PlayerData::Of<Decisions>().running;
  // Below 0 the next Decision would only bring the count back to 0, and IsUsing would miss it.
  running = std::max(0, running - 1);  // another player may have come meanwhile
}

void PowerupManager::UsePowerup(PowerupType type, std::function<void(const std::string&)> handler) {
  // Shared, because std::function must be copyable and a Decision is not. If the callback is
  // destroyed without being called, its hold ends as well.
  auto decision = std::make_shared<Decision>();
  PlayFabManager::ConsumeItem(ItemId(type), [=](const std::string& error) mutable {
    // Let go before observers and the handler run, so that this callback does not keep the game
    // blocked for them.
    decision.reset();
    if (error.empty()) {
      const int remaining = GetBalance(type);
      NotificationManager::PostNotification({}, BalanceUpdatedNotification(type), remaining);
      OnPowerupUsed.Raise(ItemId(type), remaining);
      AnalyticsManager::PowerUpUsed(type);
    }
    // Called on success and failure alike, without a check, so the caller must supply a handler.
    handler(error);
  });
}
}
