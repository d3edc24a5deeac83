#pragma once
#include <array>

#include "cloud/variables/ABTestPredefinedVariable.hpp"

namespace cribbage {
struct VariableRow {
  const char* key;
  AbTestVariableType type;
  const char* otherwise;  // the usual default, as text
};
extern const std::array<VariableRow, 160> kVariables;  // in the order of ABTestPredefinedVariable
}
