#include "app/records/TitleData.hpp"

#include "base/log.hpp"

namespace cribbage {
static const ABTest::Bucket* BucketAt(const ABTest& test, int index) {
  if (index >= 0 && index < test.NumberOfBuckets()) return &test.buckets[size_t(index)];
  LogError("Failed to get bucket {} from test {}", index, test.name);
  return nullptr;
}
std::string ABTest::NameForBucket(int index) const {
  const auto* bucket = BucketAt(*this, index);
  return bucket ? bucket->name : "Unknown";
}
Json ABTest::ValueForBucket(int index) const {
  const auto* bucket = index < 0 ? nullptr : BucketAt(*this, index);
  return bucket ? bucket->value : Json();
}
}
