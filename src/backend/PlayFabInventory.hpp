#pragma once
#include "app/records/PlayFab.hpp"

namespace cribbage {
// What the player has.
struct PlayFabInventory {
  using Instances = std::vector<ItemInstance>;
  static void UpdateInventory(const Instances* inventory);  // null: nothing came, and the lists are emptied
  static Instances FilterInvalidInventoryItems(const Instances& inventory);
  static void ReloadInventory(std::function<void(const Instances* items, const std::string& error)> handler = {});
  static void GetUserInventory(PlayFabHandler<GetUserInventoryResult> handler);
  static void GetItemFromUserInventory(const std::string& itemId, std::function<void(const ItemInstance*)> handler);
  static void GetItemsFromUserInventory(std::function<void(const Instances*)> handler);
  static void ConsumeInventoryItem(int count, const std::string& itemInstanceId,
                                   PlayFabHandler<ConsumeItemResult> handler, const std::string& number = {});
  static const Instances& Offers();
};
}
