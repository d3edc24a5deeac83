#pragma once
#include "base/archive.hpp"

namespace cribbage {
// An experiment that the device itself assigns its player to.
struct ABTest {
  struct Bucket {
    std::string name;
    Json value;
    void Fields(Archive& a) { a("name", name), a("value", value); }
  };
  std::string name, shortName;
  std::vector<Bucket> buckets;
  int resolveToBucket = -1;  // from 0 on everybody is in that one
  bool newUsersOnly = false;
  void Fields(Archive& a) {
    a("name", name), a("shortName", shortName), a("buckets", buckets);
    a("resolveToBucket", resolveToBucket), a("newUsersOnly", newUsersOnly);
  }
  int NumberOfBuckets() const { return int(buckets.size()); }
  std::string NameForBucket(int index) const;
  Json ValueForBucket(int index) const;  // null for none
};
struct JoinedABTests {
  int bucket = -1;
  std::string cohort;
  void Fields(Archive& a) { a("bucket", bucket), a("cohort", cohort); }
};

ENUMERATION(ScorintType, DetailedScoringEnable, DetailedScoringForAllEnable, FirstRoundPromptEnable, RoundSummuryEnable,
            SkipButtonActiveEnable, DetailedScoreToogleEnable)

struct LumoraConfig {  // products of the club
  std::string basicIAP, newPlayerSale, resubscriptionSale;
  void Fields(Archive& a) {
    a("basicIAP", basicIAP), a("newPlayerSale", newPlayerSale), a("resubscriptionSale", resubscriptionSale);
  }
};
struct SpinWheelABTestConfig {
  std::map<std::string, Json> dailyWheelConfig, sectorsData;  // by id; the goals know their shapes
  void Fields(Archive& a) { a("dailyWheelConfig", dailyWheelConfig), a("sectorsData", sectorsData); }
};

// What the back end tells every player. A part is empty when its key is absent.
struct TitleData {
  struct Settings {
    int DisableAdsSpendThreshold = 1;
  };
  struct Configuration {
    Settings settings;
  };
  struct ContactUsInfo {
    std::string url, tags, categoryFilter;
  };
  Configuration configuration;
  std::optional<ContactUsInfo> contactUsInfo;
  std::optional<std::vector<ABTest>> abTests;
  std::map<std::string, std::map<std::string, bool>> scoringBreakdownConfig;  // by id and the name of a ScorintType
  std::optional<SpinWheelABTestConfig> spinWheelABTestConfig;
  std::map<std::string, LumoraConfig> lumoraSubscriptionConfig;
};
}
