#pragma once
#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "app/records/UnlockableItem.hpp"

namespace cribbage {
// Features that open with the player's level.
class UnlockManager : public IInitializableService {
 public:
  using Ids = std::vector<std::string>;
  using Completion = std::function<void(bool success)>;
  using Request = std::function<void(const Ids& ids, Completion)>;
  static constexpr NotificationName ItemUnlockedNotification{"itemUnlocked"};  // data: its id
  engine::Task<> Initialize() override;

  static const std::vector<UnlockableItem>& unlockables();
  static void AddUnlockables(const UnlockableItem& item);
  static const UnlockableItem* GetItem(UnlockType unlockType);  // null for none
  static bool IsAvailable(UnlockType unlockType);
  static bool IsAvailable(const UnlockableItem& item);
  static bool IsUnlocked(UnlockType unlockType);
  static bool IsUnlocked(const UnlockableItem& item) { return IsUnlockedByID(item.Item); }
  static bool IsUnlockedByID(const std::string& itemId);
  static Ids UnlockedItems();
  static void UnlockItem(const std::string& id, Completion handler);
  static void UnlockItem(UnlockType unlockType);
  static void UnlockItem(const UnlockableItem& unlockItem, Completion callback);
  static int LevelItemUnlocked(UnlockType unlockType);
  static const UnlockableItem* ItemReadyToUnlock(int level);  // the next power-up to introduce, or null
  static std::vector<UnlockType> ItemsUnlockedAtLevel(int level);
  static Ids displayedItems();
  static void SetDisplayedItems(const Ids& ids);

  // One after the other, in their order.
  static void SendUnclockRequest(const Ids& ids, Completion handler, Request requestMethod);
};
}
