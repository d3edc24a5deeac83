#pragma once
#include "base/archive.hpp"

namespace cribbage {
ENUMERATION(ConfigurationVariableType, Int, Float, Bool, String, Json, Csv)

// A remote variable as the service resolved it for this installation. The hash is the service's own.
struct ClientConfigurationVariable {
  std::string Name, ResolvedHash;
  ConfigurationVariableType Type = ConfigurationVariableType::Int;
  Json Value;
  void Fields(Archive& a) { a("name", Name), a("resolvedHash", ResolvedHash), a("type", Type), a("value", Value); }
};

struct ExperimentCohortReference {
  std::string CohortId, CohortName, ExperimentId, ExperimentName, JoinDate;
  void Fields(Archive& a) {
    a("cohortId", CohortId), a("cohortName", CohortName), a("experimentId", ExperimentId);
    a("experimentName", ExperimentName), a("joinDate", JoinDate);
  }
};

struct ClientConfigurationResponse {
  std::vector<ClientConfigurationVariable> Variables;
  std::vector<ExperimentCohortReference> JoinedExperiments;
  void Fields(Archive& a) { a("variables", Variables), a("joinedExperiments", JoinedExperiments); }
};

// For debugging only.
ENUMERATION(ExperimentStatus, Unknown, Draft, Paused, Open, Running, Resolved, Cancelled)
struct ExperimentShallowCohort {
  std::string ID, Name;
  int EnrolledUsers = 0, Weight = 0;
  void Fields(Archive& a) { a("id", ID), a("name", Name), a("enrolledUsers", EnrolledUsers), a("weight", Weight); }
};
struct ExperimentShallowListEntry {
  std::string ExperimentId, Name;
  std::vector<ExperimentShallowCohort> Cohorts;
  float Priority = 0;
  ExperimentStatus Status = ExperimentStatus::Unknown;
  void Fields(Archive& a) {
    a("experimentId", ExperimentId), a("name", Name), a("cohorts", Cohorts), a("priority", Priority);
    a("status", Status);
  }
};
struct PreparedExperimentsResponse {
  std::vector<ExperimentShallowListEntry> Experiments;
  void Fields(Archive& a) { a("experiments", Experiments); }
};
struct ResolvedVariablesForCohortRequest {
  std::string ExperimentId, CohortId;
  void Fields(Archive& a) { a("experimentId", ExperimentId), a("cohortId", CohortId); }
};
struct ResolvedVariablesForCohortResponse {
  std::vector<ClientConfigurationVariable> Variables;
  void Fields(Archive& a) { a("variables", Variables); }
};
}
