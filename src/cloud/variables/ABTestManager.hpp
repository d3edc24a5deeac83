#pragma once
#include "app/records/ABTest.hpp"

namespace cribbage {
// The older experiments, which stand in the back end's title data: the device draws the player's bucket.
struct ABTestManager {
  static std::string Get(const std::string& key, const std::string& defaultValue);
  static int Get(const std::string& key, int defaultValue);
  static std::string GetDailyGoalDropTableIdentifier() { return Get("dailyGoalDropTable", std::string()); }
  static bool BannerAds() { return Get("bannerAds", 0) == 1; }

  static const ABTest* TestNamed(const std::string& name);
  static Json GetTestValue(const std::string& name);  // null for no test or no bucket
  static int BucketForTest(const ABTest& test);       // -1: none
  static void SetTestBucket(const std::string& name, int bucketIndex, const std::string& cohort, const Json& value);
};
}
