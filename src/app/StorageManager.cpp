#include "app/StorageManager.hpp"

#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/SavedGame.hpp"
#include "base/log.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
namespace {
constexpr auto kLocalSettings = "localSettings", kPendingEvents = "pendingEvents";

struct LocalState {
  std::vector<AppEvent> pendingEvents;
  Json appState;
  std::map<std::string, Json, std::less<>> localSettings;
  void Reload();
};
engine::Ref<StorageManager> sharedStorage;

// Read on first use, so that values can be asked for before the storage's own start-up step.
LocalState& Kept() {
  static LocalState& state = *[] {
    auto* fresh = new LocalState;
    fresh->Reload();
    return fresh;
  }();
  return state;
}

Json ReadEntry(const char* key, Json otherwise) {
  const auto text = engine::Preferences::Text(key);
  if (text.empty()) return otherwise;
  if (auto json = ParseJson(text); json && json->type() == otherwise.type()) return std::move(*json);
  LogError("'{}' can't be read; its text is kept as '{}.damaged'", key, key);
  engine::Preferences::Set(std::string(key) + ".damaged", text);
  return otherwise;
}
template <class T>
void WriteEntry(const char* key, const T& value) {
  engine::Preferences::Set(key, value.empty() ? std::string() : ToText(value));
}

void LocalState::Reload() {
  pendingEvents.clear();
  FromJson(ReadEntry(kPendingEvents, Json::array()), pendingEvents);
  appState = ReadEntry(StorageManager::LOCAL_APP_STATE_KEY, Json::object());
  ReadSavedGame();
  FromJson(ReadEntry(kLocalSettings, Json{{"sessions", Json::object()}, {"statistics", Json::object()}}),
           localSettings);
}
}

engine::Task<> StorageManager::Initialize() {
  sharedStorage = this;
  Kept().Reload();
  NotificationManager::PostNotification(this, INITIALIZED_NOTIFICATION);
  NotificationManager::AddObserver(this, AppController::PlayerChangedNotification, [] { Kept().Reload(); });
  return engine::Finished();
}
bool StorageManager::IsReady() { return bool(sharedStorage); }

Json* StorageManager::LocalValue(std::string_view name) {
  auto found = Kept().localSettings.find(name);
  return found == Kept().localSettings.end() ? nullptr : &found->second;
}
void StorageManager::SetLocalJson(std::string_view name, Json value) {
  Kept().localSettings[std::string(name)] = std::move(value);
  WriteEntry(kLocalSettings, Kept().localSettings);
}
bool StorageManager::HasLocalValues(Names names) {
  return std::any_of(names.begin(), names.end(), [](auto name) { return LocalValue(name); });
}
void StorageManager::ClearLocalValues(Names names) {
  for (auto name : names) Kept().localSettings.erase(std::string(name));
  WriteEntry(kLocalSettings, Kept().localSettings);
}

static Json LocalFlags() {
  const Json* flags = StorageManager::LocalValue("flags");
  return flags && flags->is_object() ? *flags : Json::object();
}
bool StorageManager::LocalFlag(std::string_view name) { return LocalFlags().value(std::string(name), Json()) == true; }
void StorageManager::SetLocalFlag(std::string_view name, bool value) {
  Json flags = LocalFlags();
  flags[std::string(name)] = value;
  SetLocalJson("flags", std::move(flags));
}

const std::vector<AppEvent>& StorageManager::PendingAppEvents() { return Kept().pendingEvents; }
static void WritePendingEvents() { WriteEntry(kPendingEvents, ToJson(Kept().pendingEvents)); }
void StorageManager::AddAppEvent(AppEvent event) {
  Kept().pendingEvents.push_back(std::move(event));
  WritePendingEvents();
}
void StorageManager::RemoveAppEvents(const std::function<bool(const AppEvent&)>& filter) {
  std::erase_if(Kept().pendingEvents, [&](auto& event) {
    const bool remove = filter(event);
    if (remove) LogInfo("Removing app event: {}", event.Type());
    return remove;
  });
  WritePendingEvents();
}
void StorageManager::ClearPendingAppEvents() {
  Kept().pendingEvents.clear();
  WritePendingEvents();
}

static Json OldObject(const char* name) {
  const Json object = Kept().appState.value(name, Json());
  return object.is_object() ? object : Json::object();
}
static void ClearOldObject(const char* name) {
  Kept().appState.erase(name);
  WriteEntry(StorageManager::LOCAL_APP_STATE_KEY, Kept().appState);
}
Json StorageManager::SessionsObject() { return OldObject("sessions"); }
Json StorageManager::StatisticsObject() { return OldObject("statistics"); }
void StorageManager::ClearSessionsObject() { ClearOldObject("sessions"); }
void StorageManager::ClearStatisticsObject() { ClearOldObject("statistics"); }
}
