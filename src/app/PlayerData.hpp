#pragma once
#include <memory>
#include <string>
#include <typeindex>

#include "app/NotificationName.hpp"

namespace cribbage {
// What belongs to the player who is logged in, not to the device. The account can change while the game runs; then
// all of it begins anew. So a feature keeps nothing of a player's in statics. What outlives the program is a
// PlayerRecord.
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

  // Whose records are read and written; nobody's before the first login, and those go to whoever comes first.
  static std::string Owner();
  static void BelongTo(const std::string& player);
  static std::string KeyOf(const std::string& record) { return record + '@' + Owner(); }
  static int Turn();            // another number whenever records have to be read again
  static void ForgetAccount();  // with all preferences of the device; the records of its other players stay

 private:
  static std::shared_ptr<void>& Kept(std::type_index type);
};
}
