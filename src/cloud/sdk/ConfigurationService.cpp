#include "cloud/sdk/ConfigurationService.hpp"

#include "base/log.hpp"
#include "cloud/sdk/StorageUtils.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
static constexpr auto ClientConfigFilePath = "ZentoCloud/clientConfiguration.json";
static constexpr auto ExperimentEnrollmentHistoryKey = "zentocloud.experimentEnrollmentHistory";
static constexpr auto VariablesEverLoadedKey = "zentocloud.variablesEverLoaded";
static const std::string BasePath = "v1/client/";

ConfigurationService::ConfigurationService(IAPIClient& client) : _apiClient(client) { loading = Load(); }

engine::Task<> ConfigurationService::Load() {
  try {
    const auto text = co_await StorageUtils::ReadTextFromPersistentData(ClientConfigFilePath, true);
    // Nothing is saved before the first login.
    if (text) {
      const auto saved = co_await engine::Background(
          [text = *text] { return JsonExtensions::FromJson<ClientConfigurationResponse>(text); });
      for (auto& variable : saved.Variables) Store(variable);
    }
  } catch (const engine::Cancelled&) {
    throw;
  } catch (const std::exception& error) {
    LogError("Encountered an exception while loading configuration from persistent storage");
    LogError("{}", error.what());
  }
  isReady = true;
}
void ConfigurationService::ThrowIfNotReady() const {
  if (!isReady) throw std::logic_error("Configuration service is not ready yet");
}

void ConfigurationService::Store(const ClientConfigurationVariable& variable) {
  const auto [place, isNew] = places.try_emplace(variable.Name, _variables.size());
  if (isNew)
    _variables.push_back(variable);
  else
    _variables[place->second] = variable;
}
const ClientConfigurationVariable* ConfigurationService::Find(const std::string& name) const {
  if (const auto place = places.find(name); place != places.end()) return &_variables[place->second];
  LogWarning("Variable {} not found. Returning the default fallback.", name);
  return nullptr;
}

static bool IsOneOf(const std::type_info& type, std::initializer_list<std::type_index> types) {
  return std::find(types.begin(), types.end(), std::type_index(type)) != types.end();
}
static bool MayBecome(ConfigurationVariableType type, const std::type_info& wanted) {
  switch (type) {
    case ConfigurationVariableType::Int:
      return IsOneOf(wanted, {typeid(int8_t), typeid(uint8_t), typeid(int16_t), typeid(uint16_t), typeid(int32_t),
                              typeid(uint32_t), typeid(int64_t), typeid(uint64_t)});
    case ConfigurationVariableType::Float: return IsOneOf(wanted, {typeid(float), typeid(double)});
    case ConfigurationVariableType::Bool: return wanted == typeid(bool);
    case ConfigurationVariableType::String:
    case ConfigurationVariableType::Csv: return wanted == typeid(std::string);
    case ConfigurationVariableType::Json: return true;
  }
  LogError("Unexpected variable type: {}", int(type));
  return false;
}
bool ConfigurationService::IsResolutionValid(const ClientConfigurationVariable& variable, const std::type_info& type) {
  if (MayBecome(variable.Type, type)) return true;
  LogError("Unsupported or invalid resolution requested for variable {}. Variable type: {} requested to resolve as {}",
           variable.Name, Name(variable.Type), TypeName(type));
  return false;
}

std::map<std::string, std::string> ConfigurationService::GetSavedVariableHashes() const {
  ThrowIfNotReady();
  std::map<std::string, std::string> hashes;
  for (auto& variable : _variables) hashes[variable.Name] = variable.ResolvedHash;
  return hashes;
}

void ConfigurationService::UpdateSavedConfiguration(const ClientConfigurationResponse& update) {
  for (auto& variable : update.Variables) Store(variable);
  if (!update.Variables.empty()) {
    SaveConfigToDisk().Forget();
    _resolvedValuesCache.clear();
    engine::Preferences::Set(VariablesEverLoadedKey, 1);
    OnVariablesUpdated.Raise();
  }
  auto history = ExperimentEnrollmentHistory();
  for (auto& joined : update.JoinedExperiments) {
    const auto isSame = [&](auto& known) { return known.ExperimentId == joined.ExperimentId; };
    if (std::any_of(history.begin(), history.end(), isSame)) continue;
    history.push_back(joined);
    OnJoinedExperiment.Raise(joined);
  }
  engine::Preferences::Set(ExperimentEnrollmentHistoryKey, JsonExtensions::ToJson(history));
}

// One at a time; what changes meanwhile is written afterwards.
engine::Task<> ConfigurationService::SaveConfigToDisk() {
  changedWhileSaving = true;
  if (std::exchange(isSaving, true)) co_return;
  while (std::exchange(changedWhileSaving, false)) {
    // Joined experiments are kept as a preference.
    const Json file{{"variables", Json::parse(JsonExtensions::ToJson(_variables))}};
    try {
      co_await StorageUtils::SaveToPersistentData(ClientConfigFilePath, file.dump());
    } catch (const std::runtime_error& error) {
      LogError("The remote variables can't be saved: {}", error.what());
    }
  }
  isSaving = false;
}

std::vector<ExperimentCohortReference> ConfigurationService::ExperimentEnrollmentHistory() {
  std::vector<ExperimentCohortReference> history;
  const auto text = engine::Preferences::Text(ExperimentEnrollmentHistoryKey);
  if (!text.empty()) FromText(text, history, NamedForm);
  return history;
}
bool ConfigurationService::RemoteVariablesFetchedAtLeastOnce() {
  return engine::Preferences::Int(VariablesEverLoadedKey) != 0;
}

template <class T>
static T ResultOrThrow(const APIResponse<T>& response) {
  if (response.Error) throw std::runtime_error(response.Error->Name + ": " + response.Error->Message);
  return *response.Result;
}
engine::Task<PreparedExperimentsResponse> ConfigurationService::GetPreparedExperiments() {
  co_return ResultOrThrow(co_await _apiClient.SendRequest<PreparedExperimentsResponse>(
      BasePath + "debug/getPreparedExperiments", Json::object(), false));
}
engine::Task<std::vector<ClientConfigurationVariable>> ConfigurationService::GetResolvedVariablesForCohort(
    std::string experimentId, std::string cohortId) {
  const ResolvedVariablesForCohortRequest request{experimentId, cohortId};
  auto reply = co_await _apiClient.SendRequest<ResolvedVariablesForCohortResponse>(
      BasePath + "debug/getResolvedVariablesForCohort", request, false);
  co_return ResultOrThrow(reply).Variables;
}
}
