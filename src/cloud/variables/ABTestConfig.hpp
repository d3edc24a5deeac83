#pragma once
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
// What testers may choose from, as the back end tells it: values that variables take in experiments, and bundles of
// values that show a form of the game.
struct ABTestBundleItem {
  std::string variableName, variableValue;
  void Fields(Archive& a) { a("variableName", variableName), a("variableValue", variableValue); }
};
struct ABTestConfig {
  template <class T>
  using ByName = nlohmann::ordered_map<std::string, T>;  // in the order of the reply
  using Values = ByName<std::vector<std::string>>;
  Values AbTestVariableData;
  ByName<std::vector<ABTestBundleItem>> bundles;
  void Fields(Archive& a) { a("AbTestVariableData", AbTestVariableData), a("bundles", bundles); }
};

// The values known on this device, by variable.
struct KnownValues {
  static ABTestConfig::Values All();
  static void Add(const std::string& variable, const std::string& value);
  static void Merge(const ABTestConfig::Values& more);
};

bool CanParseValue(AbTestVariableType type, const std::string& text);  // never for a Bool, which has a switch
AbTestVariableType TypeOfValue(const std::string& text);
}
