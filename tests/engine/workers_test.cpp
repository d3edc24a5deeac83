#include "engine/workers.hpp"

#include <gtest/gtest.h>

#include <atomic>

#include "engine/childrun.hpp"
#include "engine/task.hpp"

namespace engine {
// What a program uses is gone soon after its main function has ended.
TEST(Workers, EndBeforeWhatTheyUse) {
  const auto run = [] {
    static std::atomic<bool> isThere = true, wasMissed = false;
    const auto work = [] {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      if (!isThere) wasMissed = true;
    };
    {
      const WorkingHours hours;
      for (int i = 0; i < 50; ++i) RunOnWorker(work);
    }
    isThere = false;
    RunOnWorker(work);
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    return std::string(wasMissed ? "missed" : "fine");
  };
  EXPECT_EQ(ChildRun(run).Result(), "fine");
}
}
