#include "backend/AccountSetting.hpp"

#include "app/StorageManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
int AccountSetting::Get(int otherwise) const {
  return PlayFabManager::HasValue(key) ? PlayFabManager::GetIntValue(key) : engine::Preferences::Int(key, otherwise);
}
void AccountSetting::Set(int value) const {
  engine::Preferences::Set(key, value);
  PlayFabManager::SetIntValue(key, value);
}

bool IsFirstTimeAnywhere(const std::string& flag) {
  if (StorageManager::LocalFlag(flag)) return false;
  StorageManager::SetLocalFlag(flag, true);
  const bool isFirst = !PlayFabManager::GetBoolValue(flag);
  PlayFabManager::SetBoolValue(flag, true);
  return isFirst;
}
}
