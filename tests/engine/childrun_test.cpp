#include "engine/childrun.hpp"

#include <gtest/gtest.h>

#include <csignal>

namespace engine {
static std::string ResultOf(const std::function<std::string()>& run) {
  try {
    return ChildRun(run).Result();
  } catch (const std::exception& error) {
    return std::string("thrown: ") + error.what();
  }
}

TEST(ChildRun, TellsItsCallerHowItEnded) {
  EXPECT_EQ(ResultOf([] { return "done"; }), "done");
  EXPECT_EQ(ResultOf([]() -> std::string { throw std::runtime_error("no cards"); }), "thrown: no cards");
  EXPECT_EQ(ResultOf([]() -> std::string { std::abort(); }), "thrown: crashed");
  EXPECT_EQ(ResultOf([]() -> std::string { return std::raise(SIGKILL), ""; }), "thrown: killed");
}
}
