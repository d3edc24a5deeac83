#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabShared.hpp"
#include "base/guid.hpp"
#include "engine/preferences.hpp"

// Items that are used up. Each use is written down before it is asked for: neither a lost answer nor the end of the
// program may take one without its effect.
namespace cribbage {
using Store = PlayFabDataStore;
using ItemError = PlayFabProgress::ItemError;

static void Keep() {
  Store::MarkDirty(Store::askedUses());
  Store::Save();
}
static std::vector<AskedUse>::iterator Find(const std::function<bool(const AskedUse&)>& isWanted) {
  auto& uses = Store::askedUses();
  return std::find_if(uses.begin(), uses.end(), isWanted);
}

int PlayFabProgress::GetItemBalance(const std::string& itemId) {
  const auto* item = Store::InventoryItemForId(itemId);
  const auto& uses = Store::askedUses();
  const auto paid = std::count_if(uses.begin(), uses.end(), [&](auto& u) { return u.isPaid && u.itemId == itemId; });
  return int(paid) + (item ? item->RemainingUses.value_or(0) : 0);
}
void PlayFabProgress::GiveBackUse(const std::string& itemId) {
  Store::askedUses().push_back({.itemId = itemId, .number = NewGuid(), .isPaid = true});
  Keep();
}

static void SetRemaining(const std::string& itemId, int uses) {
  auto& items = Store::inventory();
  const auto found = std::find_if(items.begin(), items.end(), [&](auto& item) { return item.ItemId == itemId; });
  if (found == items.end() || uses <= 0) return Store::RemoveInventoryItem(itemId);
  found->RemainingUses = uses;
  Store::MarkDirty(items);
}

static bool MayBeDone(const PlayFabError& error) {
  return error.Error == PlayFabErrorCode::ConnectionError || error.Error == PlayFabErrorCode::ServiceUnavailable;
}
static void Ask(AskedUse& use, ItemError handler) {
  use.isOnItsWay = true;
  Keep();
  engine::Preferences::Save();
  const auto answered = [use, handler, owner = Store::Owner()](const ConsumeItemResult* result,
                                                               const PlayFabError* error) {
    if (Store::Owner() != owner) return handler("Another player has logged in");
    const auto asked = Find([&](auto& other) { return other.number == use.number; });
    if (asked != Store::askedUses().end()) {
      asked->isOnItsWay = false;
      if (!error || !MayBeDone(*error)) Store::askedUses().erase(asked);
    }
    if (result) SetRemaining(use.itemId, result->RemainingUses);
    Guarded("a use", [&] {
      handler(result ? "" : error->ErrorMessage.empty() ? "Unknown error" : error->ErrorMessage);
    });
    Keep();  // together with what the use has changed in the game
  };
  PlayFabManager::ConsumeInventoryItem(1, use.instance, answered, use.number);
}

void PlayFabProgress::ConsumeItem(const std::string& itemId, ItemError handler) {
  const auto paid = Find([&](auto& use) { return use.isPaid && use.itemId == itemId; });
  if (paid != Store::askedUses().end()) {
    Store::askedUses().erase(paid);
    handler({});
    return Keep();
  }
  const auto open = Find([&](auto& use) { return !use.isOnItsWay && use.itemId == itemId; });
  if (open != Store::askedUses().end()) return Ask(*open, std::move(handler));
  const auto* item = Store::InventoryItemForId(itemId);
  if (!item) return handler("Could not load requested item");
  Store::askedUses().push_back({.itemId = itemId, .instance = item->ItemInstanceId, .number = NewGuid()});
  Ask(Store::askedUses().back(), std::move(handler));
}

void PlayFabProgress::SettleUses() {
  for (auto& use : std::vector(Store::askedUses())) {
    if (use.isPaid || use.isOnItsWay) continue;
    const auto asked = Find([&](auto& other) { return other.number == use.number; });
    Ask(*asked, [itemId = use.itemId](const std::string& error) {
      if (error.empty()) GiveBackUse(itemId);
    });
  }
}
}
