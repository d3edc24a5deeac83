#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "app/PlayFabEvents.hpp"
#include "app/PlayFabSessions.hpp"
#include "app/Service.hpp"
#include "app/records/TitleData.hpp"
#include "base/archive.hpp"

namespace cribbage {
// The player's account on the back end.
// FIXME: nobody is logged in; what start-up and game over decide by is kept in the local store.
class PlayFabManager : public ReadyService, public PlayFabSessions, public PlayFabEvents {
 public:
  using Values = std::map<std::string, std::string>;
  using Handler = std::function<void(bool)>;
  static inline std::string s_PlayFabId;

  static inline bool isLoggedIn = false;
  static bool IsClientLoggedIn() { return isLoggedIn; }
  static bool IsSafeToMakeRequest() { return IsClientLoggedIn(); }
  static const cribbage::TitleData& TitleData();
  static void SetTitleData(cribbage::TitleData data);
  static inline std::map<std::string, cribbage::JoinedABTests> JoinedABTests;  // assigned by the back end
  static bool HasPlayerTag(const std::string&) { return false; }

  static int ExperienceLevel();
  static int64_t ExperiencePoints();
  static void UpdateExperience(int level, int64_t points);

  static bool GetFlag(const std::string& name);
  static void SetFlag(const std::string& name, bool value);
  static std::optional<std::string> GetUserDataByKey(const std::string& key);
  static void SetUserData(const Values& data, const Handler& handler = {});  // also when it can't be sent
  static void UpdateCachedUserDataEntry(const std::string& key, const std::string& value);

  static void ReloadInventory(const std::function<void(const Json& items, const std::string& error)>& handler);
};
}
