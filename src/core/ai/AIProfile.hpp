#pragma once
#include <map>
#include <optional>

#include "base/archive.hpp"

// What a data-driven player knows, as its profile file tells it.
namespace cribbage {
struct DataDefinition {
  void Fields(Archive& a) { a("sortPriority", sortPriority); }
  int sortPriority = 0;
};

struct DataCondition : DataDefinition {
  void Fields(Archive& a);
  std::string type;        // for the authors
  std::string contextKey;  // empty: only groups its children
  std::string comparisonType = "Equal";
  int comparison = 0;
  std::string measure;
  bool passOnAnyChild = false;
  std::vector<DataCondition> conditions;
};

// The weight of a move is the sum over a tree of these.
struct DataWeight : DataDefinition {
  void Fields(Archive& a);
  float value = 0;
  bool passOnAnyCondition = false;
  std::vector<DataCondition> conditions;
  std::vector<DataWeight> weights;
  std::string valueContextKey, valueContextOperation, valueContextMeasure;
};

struct DataAIProfile : DataDefinition {
  void Fields(Archive& a);
  float weightThreshold = 0;  // the share of the best weight that a move needs to stay in the draw
  int utility = 0;
  std::map<std::string, DataWeight> weightByEvent;

  std::optional<int> legacyDifficulty;  // from the map file
};

struct DataAIRoot {
  void Fields(Archive& a) { a("profileByName", profileByName); }
  std::map<std::string, DataAIProfile> profileByName;
};
}
