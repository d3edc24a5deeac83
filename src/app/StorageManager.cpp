#include "app/StorageManager.hpp"

// FIXME: values live in memory only, games are not kept.
namespace cribbage {
static engine::Ref<StorageManager> sharedStorage;
static Json& LocalSettings() {
  static Json settings = Json::object();
  return settings;
}

engine::Task<> StorageManager::Initialize() {
  sharedStorage = this;
  return engine::Finished();
}
bool StorageManager::IsReady() { return bool(sharedStorage); }

Json* StorageManager::LocalValue(std::string_view name) {
  auto found = LocalSettings().find(std::string(name));
  return found == LocalSettings().end() ? nullptr : &*found;
}
void StorageManager::SetLocalJson(std::string_view name, Json value) {
  LocalSettings()[std::string(name)] = std::move(value);
}
bool StorageManager::HasLocalValues(Names names) {
  return std::any_of(names.begin(), names.end(), [](auto name) { return LocalValue(name); });
}
void StorageManager::ClearLocalValues(Names names) {
  for (auto name : names) LocalSettings().erase(std::string(name));
}
bool StorageManager::LocalFlag(std::string_view name) {
  Json* flags = LocalValue("flags");
  return flags && flags->is_object() && flags->value(std::string(name), false);
}
void StorageManager::SetLocalFlag(std::string_view name, bool value) {
  Json* flags = LocalValue("flags");
  Json changed = flags && flags->is_object() ? *flags : Json::object();
  changed[std::string(name)] = value;
  SetLocalJson("flags", std::move(changed));
}

GameBoard* StorageManager::SavedGame() { return nullptr; }
void StorageManager::SaveGame(GameBoard*) {}
void StorageManager::Save() {}
}
