#include "backend/PlayFabManager.hpp"

#include "app/StorageManager.hpp"

namespace cribbage {
// One local value holds all that the back end will keep.
static Json LocalAccount() {
  const Json* kept = StorageManager::LocalValue("account");
  return kept && kept->is_object() ? *kept : Json::object();
}
template <class T>
static T AccountValue(const char* name, T otherwise) {
  FromJson(LocalAccount().value(name, Json()), otherwise);
  return otherwise;
}
static void SetAccountValues(const Json& values) {
  Json account = LocalAccount();
  account.update(values);
  StorageManager::SetLocalValue("account", account);
}

static TitleData& KeptTitleData() {
  static auto& data = *new TitleData;
  return data;
}
const TitleData& PlayFabManager::TitleData() { return KeptTitleData(); }
void PlayFabManager::SetTitleData(cribbage::TitleData data) { KeptTitleData() = std::move(data); }

int64_t PlayFabSessions::sessionCount() { return AccountValue<int64_t>("sessions", 0); }
void PlayFabSessions::RecordSession(engine::Utc date) {
  const auto now = engine::ToIso(date);
  SetAccountValues(
      {{"sessions", sessionCount() + 1}, {"previousSession", AccountValue("lastSession", now)}, {"lastSession", now}});
}
engine::Utc PlayFabSessions::LastSession() {
  engine::Utc date = engine::TheClock().UtcNow();
  engine::FromIso(AccountValue("previousSession", std::string()), date);
  return date;
}

int PlayFabManager::ExperienceLevel() { return std::max(1, AccountValue("level", 1)); }
int64_t PlayFabManager::ExperiencePoints() { return AccountValue<int64_t>("experience", 0); }
void PlayFabManager::UpdateExperience(int level, int64_t points) {
  SetAccountValues({{"level", level}, {"experience", points}});
}

bool PlayFabManager::GetFlag(const std::string& name) { return AccountValue(("flag:" + name).c_str(), false); }
void PlayFabManager::SetFlag(const std::string& name, bool value) { SetAccountValues({{"flag:" + name, value}}); }

std::optional<std::string> PlayFabManager::GetUserDataByKey(const std::string& key) {
  const Json account = LocalAccount();
  const auto found = account.find("data:" + key);
  if (found == account.end() || !found->is_string()) return std::nullopt;
  return found->get<std::string>();
}
void PlayFabManager::UpdateCachedUserDataEntry(const std::string& key, const std::string& value) {
  SetAccountValues({{"data:" + key, value}});
}
void PlayFabManager::SetUserData(const Values&, const Handler& handler) {
  if (handler) handler(false);
}

void PlayFabEvents::LogEvent(const std::string&, const Json&) {}
void PlayFabManager::ReloadInventory(const std::function<void(const Json&, const std::string&)>& handler) {
  if (handler) handler(nullptr, "User is not logged in");
}
}
