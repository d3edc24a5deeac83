#pragma once
#include <memory>
#include <string>
#include <typeindex>

#include "app/NotificationName.hpp"

namespace cribbage {
// What belongs to the player who is logged in, not to the device. The account can change while the game runs; then
// all of it begins anew. So a feature keeps nothing of a player's in statics.
class PlayerData {
 public:
  static constexpr NotificationName ReplacedNotification{"PlayerDataReplaced"};  // another player has taken over
  template <class T>
  static T& Of() {  // made on first use; don't keep the reference for longer than a call
    auto& kept = Kept(typeid(T));
    if (!kept) kept = std::make_shared<T>();
    return *static_cast<T*>(kept.get());
  }
  static void BeginAnew();

  // Also a preference, or a local value of the storage, can go with its player:
  //   static const bool own = PlayerData::Owns("perks:active");
  static bool Owns(const char* key);

 private:
  static std::shared_ptr<void>& Kept(std::type_index type);
};
}
