#include "app/AppController.hpp"
#include "engine/files.hpp"
#include "engine/preferences.hpp"
#include "engine/template.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
struct StartUp : testing::Test {
  void SetUp() override {
    engine::TheWorld().makeScene = engine::BuildScene;
    Log::SetListener([](LogKind kind, const std::string& line) {
      if (kind >= LogKind::Error) fmt::print("{}\n", line);
    });
  }
};

TEST_F(StartUp, ANewPlayerComesToTheFirstRunScene) {
  engine::TheWorld().Load("Loading").Forget();
  RunUntil([] { return engine::TheWorld().ActiveScene() == "FTUEFacebookLogin"; }, 20);
  EXPECT_EQ(AppController::State(), ApplicationState::Loading);
}
}
