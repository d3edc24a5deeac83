#include "robot/Evening.hpp"

#include <gtest/gtest.h>

#include "engine/files.hpp"

namespace cribbage {
// Cards first: what stands between a new player and them needs a reason.
TEST(Evening, OnlyTheseScreensOpenByThemselvesInTheFirstTenGames) {
  constexpr auto kStory = "tests/robot/first_evening.txt";
  Log::SetListener([](LogKind, const std::string&) {});
  Evening evening({"--data", engine::DataFolder(), "--video", "watched"});
  evening.PlayGames(10);
  EXPECT_EQ(evening.Story(), engine::ReadFile(kStory))
      << "Look at the new story, and if it is as good: ./tool evening sheet.png >" << kStory;
}
}
