#include "base/object_pool.hpp"

#include <gtest/gtest.h>

#include <thread>

#include "base/log.hpp"

namespace base {
struct Ball {
  int bounces = 0;
};
static void RegisterBalls() {
  ObjectPool::RegisterPool<Ball>([] { return new Ball(); }, [](Ball& ball) { ball.bounces = 0; });
}

TEST(ObjectPool, GivesTheLastReleasedFirstAndCounts) {
  EXPECT_THROW(ObjectPool::GetPooledObject<Ball>(), std::logic_error);
  RegisterBalls();
  Ball* balls[3];
  for (auto& ball : balls) ball = ObjectPool::GetPooledObject<Ball>();
  balls[2]->bounces = 7;
  for (auto* ball : balls) ObjectPool::ReleasePooledObject(ball);
  for (int i = 2; i >= 0; --i) EXPECT_EQ(ObjectPool::GetPooledObject<Ball>(), balls[i]);
  EXPECT_EQ(balls[2]->bounces, 0);
  const auto counters = ObjectPool::CountersOf<Ball>();
  EXPECT_EQ(counters.allocations, 3);
  EXPECT_EQ(counters.reuses, 3);
  EXPECT_EQ(counters.releases, 3);

  ObjectPool::ReleasePooledObject(balls[0]);
  RegisterBalls();
  EXPECT_EQ(ObjectPool::CountersOf<Ball>().releases, 0);
  delete ObjectPool::GetPooledObject<Ball>();
  EXPECT_EQ(ObjectPool::CountersOf<Ball>().allocations, 1);
  for (auto* ball : {balls[1], balls[2]}) delete ball;
}

TEST(ObjectPool, TellsItsStatistics) {
  std::string heard;
  Log::SetListener([&](LogKind, const std::string& line) { heard = line; });
  std::thread([] { ObjectPool::DumpPoolStats(); }).join();  // a thread without pools
  EXPECT_EQ(heard, "ObjectPool Statistics:\n  No registered object pools");
  RegisterBalls();
  ObjectPool::ReleasePooledObject(ObjectPool::GetPooledObject<Ball>());
  ObjectPool::DumpPoolStats();
  EXPECT_NE(heard.find("\n  Ball: allocs: 1; reuses: 0; releases: 1"), heard.npos) << heard;
  Log::SetListener(nullptr);
}
}
