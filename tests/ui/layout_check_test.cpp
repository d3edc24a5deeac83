#include <gtest/gtest.h>

#include "engine/blueprint.hpp"
#include "engine/childrun.hpp"
#include "engine/layoutcheck.hpp"
#include "engine/world.hpp"

namespace engine {
TEST(Views, FitEveryScreen) {
  for (auto& fault : CheckLayout()) ADD_FAILURE() << fault;
}

TEST(Views, CanBeTornDownInTheMiddleOfTheirAnimation) {
  for (auto& view : ViewNames()) {
    if (Load(view).part) continue;
    ChildRun run([&] {
      for (const int frames : {0, 1, 6, 20}) {
        const Ref<Object> root(ShowSample(view));
        for (int i = 0; i < frames; ++i) TheWorld().Step(.02);
        if (root) root->Destroy();
        for (int i = 0; i < 5; ++i) TheWorld().Step(.02);
      }
      return std::string();
    });
    EXPECT_NO_THROW(run.Result()) << view;
  }
}
}
