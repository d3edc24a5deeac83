#include "app/AppController.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/loading/LoadingService.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/type_name.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/robot.hpp"
#include "engine/template.hpp"
#include "services/cloud_service.hpp"
#include "services/internet.hpp"
#include "start/ScreenAtStart.hpp"
#include "start/StartApplicationLoadingQueue.hpp"
#include "table/lobby/ReviewMeCanvas.hpp"
#include "tests/engine/run.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
struct StartUp : testing::Test {
  void SetUp() override {
    engine::TheWorld().makeScene = engine::BuildScene;
    Log::SetListener([](LogKind, const std::string&) {});
  }
  static void Start() { engine::TheWorld().Load("Loading").Forget(); }
  static void WaitForScene(std::string_view name) {
    RunInRealTime([&] { return engine::TheWorld().ActiveScene() == name; });
  }
};

TEST_F(StartUp, ANewPlayerComesToTheFirstRunScene) {
  Start();
  WaitForScene("FTUEFacebookLogin");
  EXPECT_EQ(AppController::State(), ApplicationState::Loading);
  EXPECT_EQ(AppController::ApplicationLaunchState(), ApplicationLaunchState::FirstLaunch);
  RunFor(.1);
  EXPECT_TRUE(LocalUserSettings::FTUEFacebookLoginDisplayed());  // closed now, the next start comes here again
}

TEST_F(StartUp, WithoutANetworkNobodyWaits) {
  services::LocalInternet().SetFaults({.status = 503});
  services::LocalCloud().SetFaults({.hangsUp = true});
  Start();
  // The clock stands still, so whoever waited for an answer in vain would wait for ever.
  RunInRealTime([] { return engine::TheWorld().ActiveScene() == "FTUEFacebookLogin"; }, 0);
}

TEST_F(StartUp, AReturningPlayerComesToTheMainMenu) {
  for (int session = 0; session < 2; ++session) PlayFabManager::RecordSession(engine::TheClock().UtcNow());
  Start();
  WaitForScene("Main");
  RunFor(.1);
  EXPECT_EQ(AppController::State(), ApplicationState::MainMenu);
}

TEST_F(StartUp, AScreenToLookAtStandsAloneAboveTheLobbyOfANewPlayer) {
  OpenAtStart("review");
  Start();
  WaitForScene("Main");
  RunFor(1);
  EXPECT_TRUE(engine::TheWorld().FindFirst<ReviewMeCanvas>());
  EXPECT_FALSE(PopupManager::IsActive());
}

// The real plan, with steps that only tell of themselves; one of them may fail.
struct Recorder : ILoadingStepFactory {
  static inline std::vector<std::string> started;
  static inline std::map<long, int> frames;
  static inline size_t failing = 100;
  struct Told : LoadingStep {
    std::string name;
    engine::Task<> StartInternal() override {
      started.push_back(name);
      ++frames[engine::TheClock().Frame()];
      if (started.size() == failing) throw std::runtime_error("step failed");
      co_await engine::NextFrame();
    }
  };
  std::unique_ptr<ILoadingStep> TryCreateLoadingStep(const StepInfo& info) override {
    const auto real = LoadingServiceFactory().TryCreateLoadingStep(info);
    auto step = std::make_unique<Told>();
    const ILoadingStep& known = *real;
    step->name = TypeName(typeid(known));
    return step;
  }
};

TEST_F(StartUp, ThirtyStepsInTheirOrderAndGroups) {
  LoadingService service(std::make_unique<Recorder>());
  StartApplicationLoadingQueue queue;
  service.PlayLoadingSequence(queue);
  RunFor(2);
  std::vector<int> groups;  // steps that stand together start in one frame
  for (auto& [frame, count] : Recorder::frames) groups.push_back(count);
  EXPECT_EQ(groups, (std::vector<int>{1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 10, 1, 1, 1, 2, 1}));
  ASSERT_EQ(Recorder::started.size(), 30u);
  EXPECT_EQ(Recorder::started[1], "InitializeAppManagerStepLoadingStep");
  EXPECT_EQ(Recorder::started[9], "LoginProcessStep");
  EXPECT_EQ(Recorder::started[29], "SwitchLocationStep");
}

TEST_F(StartUp, AFailureInAnyStepIsToldToThePlayer) {
  for (Recorder::failing = 1; Recorder::failing <= 30; ++Recorder::failing) {
    Recorder::started.clear();
    LoadingService service(std::make_unique<Recorder>());
    StartApplicationLoadingQueue queue;
    service.PlayLoadingSequence(queue);
    RunFor(1);
    auto* dialog = engine::TheWorld().Find("StartFailedDialog");
    ASSERT_TRUE(dialog) << "step " << Recorder::failing;
    dialog->Destroy();
    RunFor(.1);
  }
}
}
