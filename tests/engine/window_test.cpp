#include "engine/window.hpp"

#include "tests/engine/run.hpp"

namespace engine {
TEST(Window, RunsWhatOthersPostWithoutWaitingForAFrame) {
  Window window({.width = 320, .height = 200, .hidden = true, .driver = "software"});
  bool ran = false;
  RunOnWorker([&] { PostToMain([&] { ran = true; }); });
  for (int events = 0; !ran && events < 20; ++events) window.HandleEvents(1000, true);
  EXPECT_TRUE(ran);
}
}
