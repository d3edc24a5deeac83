#include "backend/AccountSetting.hpp"

#include "app/Setting.hpp"
#include "backend/PlayFabManager.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
int AccountSetting::Get(int otherwise) const {
  return PlayFabManager::HasValue(key) ? PlayFabManager::GetIntValue(key)
                                       : engine::Preferences::Int(PlayerData::KeyOf(key), otherwise);
}
void AccountSetting::Set(int value) const {
  engine::Preferences::Set(PlayerData::KeyOf(key), value);
  PlayFabManager::SetIntValue(key, value);
}

bool IsFirstTimeAnywhere(const std::string& flag) {
  const Setting<bool> known{flag.c_str(), kOfPlayer};
  if (known.Get()) return false;
  known.Set(true);
  const bool isFirst = !PlayFabManager::GetBoolValue(flag);
  PlayFabManager::SetBoolValue(flag, true);
  return isFirst;
}
}
