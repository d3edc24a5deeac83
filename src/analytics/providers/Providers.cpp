/*
 * Turns each game event into a call to one outside service. Except for Facebook, a provider first
 * asks for the service's name, from EventNames or from the DeltaDNA factory, and returns without
 * sending if there is none. Parameters are then converted where the service needs it, and the
 * result goes to that service's manager. Only Facebook is passed the optional value.
 */
#include "analytics/providers/Providers.hpp"

#include "analytics/AppsFlyerManager.hpp"
#include "analytics/CorvaneAnalyticsManager.hpp"
#include "analytics/DeltaDNAManager.hpp"
#include "analytics/FirebaseManager.hpp"
#include "analytics/providers/EventNames.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "engine/preferences.hpp"
#include "progression/LevelManager.hpp"
#include "progression/social/FacebookManager.hpp"

namespace cribbage {
// Strings are returned bare because dump would put quotes around them, and booleans get a capital
// letter that dump would not give. Numbers, arrays and objects become their JSON text. Null
// throws, so a caller that wants a placeholder must test for it first, as TypedParameter does.
static std::string TextForm(const Json& value) {
  if (value.is_null()) throw std::invalid_argument("a parameter without a value");
  if (value.is_boolean()) return value.get<bool>() ? "True" : "False";
  return value.is_string() ? value.get<std::string>() : value.dump();
}

void FacebookAnalyticsProvider::LogEvent(const std::string& eventName, std::optional<float> value,
                                         const Json& parameters) {
  if (eventName.ends_with("DDNA_")) return;
  // The parameters belong to the caller, so nulls are replaced in a copy.
  Json sent = parameters;
  for (auto& parameter : sent)
    if (parameter.is_null()) parameter = "(null)";
  FacebookManager::LogAppEvent(eventName, value, sent);
}

void AppsFlyerAnalyticsProvider::LogEvent(const std::string& eventName, std::optional<float>, const Json& parameters) {
  const auto name = EventNames::AppsFlyer().NameFor(eventName);
  if (!name) return;
  AppsFlyerLogCommand::Instance().AddLog(eventName, parameters);
  // Placed after the name check, so only events that AppsFlyer accepts set off this test.
  TrackExperimentalModelEvent();
  Json texts = parameters;
  for (auto& text : texts) text = TextForm(text);
  AppsFlyerManager::TrackEvent(*name, texts);
}

// On their fifth and sixth day players tell once how far they have come.
void AppsFlyerAnalyticsProvider::TrackExperimentalModelEvent() {
  static constexpr auto kept = "model_001_values";
  // Pairs of value number and least level. A player at level 9 on day 5 sends values 1 and 2; on
  // reaching level 10 on day 6, only value 3 is added.
  static constexpr std::pair<int, int> levelOfValue[] = {{1, 6}, {2, 8}, {3, 10}, {4, 12}};
  if (!VariableManager::Bool(ABTestPredefinedVariable::events_model_001_enabled)) return;
  if (const int day = AppsFlyerManager::DaysSinceFirstSession(); day != 5 && day != 6) return;
  // Missing or unreadable stored text counts as nothing sent yet. Later calls use the copy in
  // memory.
  if (!sentEvents) sentEvents = ParseJson(engine::Preferences::Text(kept)).value_or(Json::object());
  for (auto& [value, level] : levelOfValue) {
    const auto name = fmt::format("model_001_value{}", value);
    if (LevelManager::level() < level || sentEvents->contains(name)) continue;
    (*sentEvents)[name] = true;
    // The mark is set in memory and in the preferences before sending, so the next event finds it
    // and does not send this value again.
    engine::Preferences::Set(kept, sentEvents->dump());
    AppsFlyerManager::TrackEvent(name, Json::object());
    engine::Preferences::Save();
  }
}

void CorvaneAnalyticsProvider::LogEvent(const std::string& eventName, std::optional<float>, const Json& parameters) {
  const auto name = EventNames::Corvane().NameFor(eventName);
  if (!name) return;
  // The log gets the masked copy under the game's name; the service gets the full parameters under
  // its own.
  CorvaneLogCommand::Instance().AddLog(eventName, EventNames::WithoutPerson(eventName, parameters));
  CorvaneAnalyticsManager::LogEvent(*name, parameters);
}

void PlayFabAnalyticsProvider::LogEvent(const std::string& eventName, std::optional<float>, const Json& parameters) {
  if (const auto name = EventNames::PlayFab().NameFor(eventName)) PlayFabManager::LogEvent(*name, parameters);
}

void DeltaDNAAnalyticsProvider::LogEvent(const std::string& eventName, std::optional<float>, const Json& parameters) {
  const auto event = _deltaDNAEventFactory.CreateEvent(eventName, parameters);
  if (!event) return;
  // Unlike the other logs here, this one shows the event as transformed, not as the game raised
  // it.
  DDNAAnalyticLogCommand::Instance().AddLog(event->Name, event->Parameters);
  DeltaDNAManager::Instance().RecordEvent(event->Name, event->Parameters);
}

// Integers are tested first because is_number is true for them as well: 3 goes as int64, 2.5 as
// double and true as the text "True".
static services::FirebaseParameter TypedParameter(const std::string& key, const Json& value) {
  const std::string name = key == "fb_level" ? services::Firebase::ParameterLevel : key;
  if (value.is_number_integer()) return {name, value.get<int64_t>()};
  if (value.is_number()) return {name, value.get<double>()};
  return {name, value.is_null() ? "(null)" : TextForm(value)};
}
void FirebaseAnalyticsProvider::LogEvent(const std::string& eventName, std::optional<float>, const Json& parameters) {
  const auto name = EventNames::Firebase().NameFor(eventName);
  if (!name) return;
  std::vector<services::FirebaseParameter> typed;
  for (auto& [key, value] : parameters.items()) typed.push_back(TypedParameter(key, value));
  FirebaseManager::Instance().LogEvent(*name, typed);
}
}
