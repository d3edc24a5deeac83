#pragma once
#include <functional>
#include <vector>

#include "base/archive.hpp"
#include "cloud/variables/VariableTable.hpp"

namespace cribbage {
// A value that a tester set on this device.
struct ABTestVariable {
  std::string variableName;
  AbTestVariableType variableType = AbTestVariableType::Int;
  Json value;
  void Fields(Archive& a);
  int IntValue() const;  // these throw for what can't be converted
  float FloatValue() const;
  bool BoolValue() const;
  std::string StringValue() const;
};

// The game's remote variables. In debug builds a tester's value comes first, then the cloud's, then the default.
class VariableManager {
 public:
  using Variable = ABTestPredefinedVariable;
  static int GetVariable(Variable variable, int defaultValue);
  static float GetVariable(Variable variable, float defaultValue);
  static bool GetVariable(Variable variable, bool defaultValue);
  static std::string GetVariable(Variable variable, const std::string& defaultValue);
  static std::string GetVariable(Variable variable, const char* defaultValue) {
    return GetVariable(variable, std::string(defaultValue));
  }
  // The same with the usual default: Int(Variable::TutorialGameCount).
  static int Int(Variable variable);
  static float Float(Variable variable);
  static bool Bool(Variable variable);
  static std::string Text(Variable variable);

  static bool AreKnown();  // the saved ones are read soon after the start

  // "tutorialGame29HandRound=2,tutorialType=GuidedCharacter": comes before the cloud's values. Throws for a name that
  // no variable has.
  static void Serve(const std::string& variables);

  // Answers in the cloud's place when a test sets it: the value of a key, or null.
  static inline std::function<const Json*(const std::string& key)> remoteValue;

  static bool HasDataKey(const std::string& name);
  static const ABTestVariable& GetABTestVariable(const std::string& name);
  static bool SetABTestDataContainer(ABTestVariable variable);   // false when there is one already; doesn't save
  static void ChangeValue(const std::string& name, Json value);  // and saves; the type stays
  static void RemoveItem(const std::string& name);
  static void SaveAbTestData();
  static std::vector<ABTestVariable> GetABTestVariableList();
};

struct ABTestVariableHelper {
  static std::vector<int> GetArrayValueFromABTestVariable(ABTestPredefinedVariable variable, std::vector<int> fallback);
};
}
