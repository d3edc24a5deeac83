#include "backend/AccountSetting.hpp"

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
}
