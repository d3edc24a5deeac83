#include "app/TestFlightUtility.hpp"

#include "engine/preferences.hpp"

namespace cribbage {
static constexpr auto kTestBuild = "IsTestFlightBuildOverride";
std::optional<bool> TestFlightUtility::IsTestFlightBuildOverride() {
  if (!engine::Preferences::Has(kTestBuild)) return {};
  return engine::Preferences::Int(kTestBuild) == 1;
}
void TestFlightUtility::SetIsTestFlightBuildOverride(std::optional<bool> value) {
  if (value)
    engine::Preferences::Set(kTestBuild, *value ? 1 : 0);
  else
    engine::Preferences::Delete(kTestBuild);
}
}
