#pragma once
#include <initializer_list>
#include <stdexcept>

#include "app/Service.hpp"
#include "base/archive.hpp"

namespace cribbage {
class GameBoard;

// The player's local state on this device: named values and flags of every feature, and the saved game.
class StorageManager : public IInitializableService {
 public:
  using Names = std::initializer_list<std::string_view>;
  static constexpr std::string_view INITIALIZED_NOTIFICATION = "StorageManagerInitializedNotification";
  static constexpr std::string_view APPLE_USER_NAME = "StorageManager:AppleuserName";

  engine::Task<> Initialize() override;
  static bool IsReady();

  // The stored value itself, or null; a change made in place is written with the next change of any value.
  static Json* LocalValue(std::string_view name);
  template <class T>
  static T LocalValue(std::string_view name) {  // T's default when missing; a value of another type throws
    T value{};
    if (Json* stored = LocalValue(name); stored && !stored->is_null() && !FromJson(*stored, value, TaggedForm).empty())
      throw std::runtime_error(fmt::format("local value '{}' is of another type", name));
    return value;
  }
  template <class T>
  static void SetLocalValue(std::string_view name, const T& value) {
    SetLocalJson(name, ToJson(value, TaggedForm));
  }
  static void SetLocalValue(std::string_view name, std::nullptr_t) { SetLocalJson(name, nullptr); }
  static bool HasLocalValues(Names names);  // at least one of them
  static void ClearLocalValues(Names names);
  static bool LocalFlag(std::string_view name);
  static void SetLocalFlag(std::string_view name, bool value);

  static GameBoard* SavedGame();
  static void SaveGame(GameBoard* board);  // null, or an ended game, clears it
  static void Save();                      // everything that is kept, and the current game

 private:
  static void SetLocalJson(std::string_view name, Json value);
};
}
