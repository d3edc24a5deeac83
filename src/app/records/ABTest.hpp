#pragma once
#include "base/archive.hpp"

namespace cribbage {
// An experiment that the device itself assigns its player to.
struct ABTest {
  struct Bucket {
    std::string name;
    Json value;
    void Fields(Archive& a);
  };
  std::string name, shortName;
  std::vector<Bucket> buckets;
  int resolveToBucket = -1;  // from 0 on everybody is in that one
  bool newUsersOnly = false;
  void Fields(Archive& a);
  int NumberOfBuckets() const { return int(buckets.size()); }
  std::string NameForBucket(int index) const;
  Json ValueForBucket(int index) const;  // null for none
};
struct JoinedABTests {
  int bucket = -1;
  std::string cohort;
  void Fields(Archive& a);
};

ENUMERATION(ScorintType, DetailedScoringEnable, DetailedScoringForAllEnable, FirstRoundPromptEnable, RoundSummuryEnable,
            SkipButtonActiveEnable, DetailedScoreToogleEnable)
}
