#include "app/JoinedRecord.hpp"

#include <gtest/gtest.h>

#include "base/archive.hpp"

namespace cribbage {
TEST(JoinedRecord, HoldsWhatCountsFromBothPlaces) {
  using Value = JoinedRecord::Value;
  const struct {
    const char* record;
    Value own, other, joined;
  } cases[] = {
      {"pfm:statisticsQueue@ann", R"({"lost":1,"won":2})", R"({"drawn":1,"won":3})", R"({"lost":1,"won":5,"drawn":1})"},
      {"pfm:highScoreQueue@ann", R"({"best":9,"streak":2})", R"({"best":7,"streak":3})", R"({"best":9,"streak":3})"},
      {"pfm:challengeQueue@ann", R"(["a"])", R"(["b"])", R"(["a","b"])"},
      {"pfm:challengeQueue@ann", "", R"(["b"])", R"(["b"])"},
      {"medalsEarned@ann", 3, 4, 7},
      {"calls@all", R"([{"number":"1"}])", R"([{"number":"2"}])", R"([{"number":"1"},{"number":"2"}])"},
      {"pfm:currencies@ann", R"({"CN":5})", R"({"CN":150})", R"({"CN":5})"},
  };
  for (auto& [record, own, other, joined] : cases) {
    engine::Preferences::Set(record, own);
    JoinedRecord::Add(record, other);
    const auto& found = engine::Preferences::All().at(record);
    const auto* text = std::get_if<std::string>(&joined);
    EXPECT_TRUE(text ? ParseJson(std::get<std::string>(found)) == ParseJson(*text) : found == joined) << record;
  }
}
}
