#include "app/PlayerData.hpp"

#include <unordered_map>
#include <vector>

#include "app/NotificationManager.hpp"
#include "app/StorageManager.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
using Parts = std::unordered_map<std::type_index, std::shared_ptr<void>>;
static Parts& Current() {
  static auto& parts = *new Parts;
  return parts;
}
static std::vector<const char*>& OwnKeys() {
  static auto& keys = *new std::vector<const char*>;
  return keys;
}
std::shared_ptr<void>& PlayerData::Kept(std::type_index type) { return Current()[type]; }
bool PlayerData::Owns(const char* key) {
  OwnKeys().push_back(key);
  return true;
}

void PlayerData::BeginAnew() {
  static auto& former = *new Parts;  // whoever called may still hold a reference
  former = std::exchange(Current(), {});
  for (const char* key : OwnKeys()) {
    engine::Preferences::Delete(key);
    if (StorageManager::IsReady()) StorageManager::ClearLocalValues({key});
  }
  NotificationManager::PostNotification(ReplacedNotification);
}
}
