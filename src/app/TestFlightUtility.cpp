#include "app/TestFlightUtility.hpp"

// FIXME: kept in the preferences as soon as there are some.
namespace cribbage {
static std::optional<bool> testBuildOverride;
std::optional<bool> TestFlightUtility::IsTestFlightBuildOverride() { return testBuildOverride; }
void TestFlightUtility::SetIsTestFlightBuildOverride(std::optional<bool> value) { testBuildOverride = value; }
}
