#pragma once
#include <initializer_list>

#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "base/archive.hpp"
#include "base/log.hpp"

namespace cribbage {
class GameBoard;

// An event of older versions that waits to be migrated.
struct AppEvent {
  Json properties = Json::object();
  std::string Type() const { return properties.value("type", std::string()); }
  void Fields(Archive& a) { a("properties", properties); }
};

// The player's local state on this device: named values and flags of every feature, and the saved game. What is
// set is written at once; the preferences carry it to the disk at the end of the frame.
class StorageManager : public IInitializableService {
 public:
  using Names = std::initializer_list<std::string_view>;
  static constexpr NotificationName INITIALIZED_NOTIFICATION{"StorageManagerInitializedNotification"};
  static constexpr auto LOCAL_APP_STATE_KEY = "localAppState";

  engine::Task<> Initialize() override;
  static bool IsReady();

  // The stored value itself, or null. It stays where it is until it is cleared or the player changes; a change made in
  // place is written with the next change of any value.
  static Json* LocalValue(std::string_view name);
  template <class T>
  static T LocalValue(std::string_view name) {  // T's default when missing, or with an error of another type
    T value{};
    const Json* stored = LocalValue(name);
    if (!stored || stored->is_null() || FromJson(*stored, value, TaggedForm).empty()) return value;
    LogError("local value '{}' is of another type", name);
    return {};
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
  // Other games beside it, under a name of their own.
  static void SaveGameWithPrefix(GameBoard* board, const std::string& prefix);
  static Ptr<GameBoard> TryLoadSaveBoardGameWithPrefix(const std::string& prefix);
  static void Save();  // everything that is kept, and the current game
  static void SaveCurrentGame();

  // What older versions left, until it has been migrated.
  static const std::vector<AppEvent>& PendingAppEvents();
  static void AddAppEvent(AppEvent event);
  static void RemoveAppEvents(const std::function<bool(const AppEvent&)>& filter);
  static void ClearPendingAppEvents();
  static Json SessionsObject();
  static Json StatisticsObject();
  static void ClearSessionsObject();
  static void ClearStatisticsObject();

 private:
  static void SetLocalJson(std::string_view name, Json value);
};
}
