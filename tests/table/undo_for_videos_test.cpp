#include "engine/preferences.hpp"
#include "engine/time.hpp"
#include "table/powerups/AbTestsUndoForAds.hpp"

#include <gtest/gtest.h>

namespace cribbage {
TEST(UndosForVideos, AreCountedByTheDay) {
  engine::TheClock().Set(engine::Utc(std::chrono::days(19000) + std::chrono::hours(12)));
  AbTestsUndoForAds offer;
  EXPECT_TRUE(offer.IsUndoForAdsLimitReached()) << "0 a day";
  offer.UndoForAdsDayLimit = 2;
  for (bool reached : {false, false, true}) {
    EXPECT_EQ(offer.IsUndoForAdsLimitReached(), reached);
    offer.IncrementUndoForAdsCount();
  }
  engine::TheClock().Set(engine::Utc(std::chrono::days(19001) + std::chrono::hours(12)));
  EXPECT_FALSE(offer.IsUndoForAdsLimitReached());
}
}
