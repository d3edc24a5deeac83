#include "cloud/variables/ABTestManager.hpp"

#include <charconv>

#include "analytics/AnalyticsManager.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/SessionManager.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/log.hpp"
#include "base/random.hpp"

namespace cribbage {
std::string ABTestManager::Get(const std::string& key, const std::string& defaultValue) {
  const Json value = GetTestValue(key);
  if (value.is_string() && value != "") return value;
  LogWarning("Using default value {} for test {}", defaultValue, key);
  return defaultValue;
}
int ABTestManager::Get(const std::string& key, int defaultValue) {
  const Json value = GetTestValue(key);
  const auto text = value.is_string() ? value.get<std::string>() : value.dump();
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error == std::errc{} && end == text.data() + text.size()) return number;
  LogWarning("Using default value '{}' for test '{}'", defaultValue, key);
  return defaultValue;
}

const ABTest* ABTestManager::TestNamed(const std::string& name) {
  const auto& tests = PlayFabManager::TitleData().abTests;
  if (!tests) {
    LogError("Attempted to get tests before playfab data was loaded");
    return nullptr;
  }
  for (auto& test : *tests)
    if (test.name == name) return &test;
  LogWarning("Did not find test {}", name);
  return nullptr;
}
Json ABTestManager::GetTestValue(const std::string& name) {
  const auto* test = TestNamed(name);
  if (!test) return {};
  return test->ValueForBucket(test->resolveToBucket >= 0 ? test->resolveToBucket : BucketForTest(*test));
}

int ABTestManager::BucketForTest(const ABTest& test) {
  const auto all = PlayFabManager::JoinedABTests();
  if (const auto joined = all.find(test.name); joined != all.end() && joined->second.bucket != -1)
    return joined->second.bucket;
  int bucket = LocalUserSettings::GetTestBucket(test.name);
  if (bucket == -1) {
    if (test.newUsersOnly && !SessionManager::IsFirstSession()) return -1;
    // An undefined bucket would be kept for good.
    if (test.NumberOfBuckets() == 0) return -1;
    bucket = Rng().Range(0, test.NumberOfBuckets());
    AnalyticsManager::Log_ABTestStart(test.name, test.NameForBucket(bucket));
  }
  SetTestBucket(test.name, bucket, test.NameForBucket(bucket), test.ValueForBucket(bucket));
  return bucket;
}
void ABTestManager::SetTestBucket(const std::string& name, int bucketIndex, const std::string& cohort,
                                  const Json& value) {
  LocalUserSettings::SetTestBucket(name, bucketIndex);
  AnalyticsManager::Log_PlayFab_ABTestJoin(name, bucketIndex, cohort, value);
}
}
