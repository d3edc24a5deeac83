#pragma once
#include <any>

#include "base/event.hpp"
#include "base/type_name.hpp"
#include "cloud/sdk/ClientConfiguration.hpp"
#include "cloud/sdk/IAPIClient.hpp"

namespace cribbage {
// The remote variables of this installation. They are saved, so that each start has them before the login, which
// adds and replaces, and never removes.
class ConfigurationService : public engine::RoutineOwner {
 public:
  explicit ConfigurationService(IAPIClient& client);
  bool IsReady() const { return isReady; }  // the saved ones are read
  engine::Task<> WaitUntilReady() const { return loading; }

  // The default answers for a missing variable and for one of another type; throws for a malformed value.
  template <class T>
  T GetVariable(const std::string& name, T defaultValue);
  const std::vector<ClientConfigurationVariable>& GetAllVariables() const { return _variables; }
  std::map<std::string, std::string> GetSavedVariableHashes() const;
  void UpdateSavedConfiguration(const ClientConfigurationResponse& update);

  Event<> OnVariablesUpdated;
  Event<ExperimentCohortReference> OnJoinedExperiment;
  static std::vector<ExperimentCohortReference> ExperimentEnrollmentHistory();
  static bool RemoteVariablesFetchedAtLeastOnce();

  engine::Task<PreparedExperimentsResponse> GetPreparedExperiments();
  engine::Task<std::vector<ClientConfigurationVariable>> GetResolvedVariablesForCohort(std::string experimentId,
                                                                                       std::string cohortId);

 private:
  void ThrowIfNotReady() const;
  engine::Task<> Load();
  engine::Task<> SaveConfigToDisk();
  void Store(const ClientConfigurationVariable& variable);
  const ClientConfigurationVariable* Find(const std::string& name) const;  // logs that there is none
  static bool IsResolutionValid(const ClientConfigurationVariable& variable, const std::type_info& type);
  template <class T>
  static T Convert(const ClientConfigurationVariable& variable);

  IAPIClient& _apiClient;
  std::vector<ClientConfigurationVariable> _variables;  // in the order they first came
  std::unordered_map<std::string, size_t> places;
  std::unordered_map<std::string, std::any> _resolvedValuesCache;
  engine::Task<> loading;
  bool isReady = false, isSaving = false, changedWhileSaving = false;
};

template <class T>
T ConfigurationService::GetVariable(const std::string& name, T defaultValue) {
  ThrowIfNotReady();
  if (const auto cached = _resolvedValuesCache.find(name); cached != _resolvedValuesCache.end()) {
    if (const T* value = std::any_cast<T>(&cached->second)) return *value;
    LogWarning("Unexpected variable type requested. Variable: {} previously resolved as {}, requested as {}", name,
               TypeName(cached->second.type()), TypeName(typeid(T)));
  }
  const auto* variable = Find(name);
  if (!variable || !IsResolutionValid(*variable, typeid(T))) return defaultValue;
  T value = Convert<T>(*variable);
  if (variable->Type != ConfigurationVariableType::Json || !std::is_same_v<T, std::string>)
    _resolvedValuesCache[name] = value;
  return value;
}

template <class T>
T ConfigurationService::Convert(const ClientConfigurationVariable& variable) {
  if (variable.Type != ConfigurationVariableType::Json) return JsonExtensions::FromValue<T>(variable.Value);
  const auto text = variable.Value.is_string() ? variable.Value.get<std::string>() : variable.Value.dump();
  if constexpr (std::is_same_v<T, std::string>)
    return text;
  else
    return JsonExtensions::FromJson<T>(text);
}
}
