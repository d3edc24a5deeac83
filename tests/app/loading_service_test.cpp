#include "app/loading/LoadingService.hpp"

#include "tests/engine/run.hpp"

namespace cribbage {
static std::string events;

template <char name>
struct Step : LoadingStep {
  static inline double seconds = 0;
  static inline bool fails = false, isGivenUp = false;
  engine::Task<> StartInternal() override {
    events += name;
    if (seconds > 0) co_await engine::Seconds(seconds);
    const auto dropped = engine::Completion<>().Get();
    if (isGivenUp) co_await dropped;
    if (fails) throw std::runtime_error(std::string(1, name));
    events += char(std::tolower(name));
  }
};
struct Unknown : LoadingStep {
  engine::Task<> StartInternal() override { return engine::Finished(); }
};

struct Factory : ILoadingStepFactory {
  std::unique_ptr<ILoadingStep> TryCreateLoadingStep(const StepInfo& info) override {
    if (*info.StepType == typeid(Step<'A'>)) return std::make_unique<Step<'A'>>();
    if (*info.StepType == typeid(Step<'B'>)) return std::make_unique<Step<'B'>>();
    if (*info.StepType == typeid(Step<'C'>)) return std::make_unique<Step<'C'>>();
    if (*info.StepType == typeid(Step<'D'>)) return std::make_unique<Step<'D'>>();
    return nullptr;
  }
};
struct Errors : IErrorHandler {
  void SendError(std::exception_ptr error) override {
    try {
      std::rethrow_exception(error);
    } catch (const std::exception& e) {
      events += std::string("!") + e.what();
    }
  }
};
struct Plan : ILoadingQueueContainer {
  LoadSequence GetLoadingQueue() override {
    return LoadSequence(std::make_shared<Errors>())
        .Sequential<Step<'A'>>()
        .Parallel<Step<'B'>>()
        .Parallel<Unknown>()
        .Parallel<Step<'C'>>()
        .Sequential<Step<'D'>>();
  }
};

struct Loading : testing::Test {
  LoadingService service{std::make_unique<Factory>()};
  Plan plan;
  std::string Play() {
    service.PlayLoadingSequence(plan);
    RunFor(3);
    return events;
  }
  void SetUp() override {
    Log::SetListener([](LogKind, const std::string&) {});
  }
};

TEST_F(Loading, ParallelStepsStartTogetherAndAreAwaitedAsAWhole) {
  Step<'B'>::seconds = 1;
  EXPECT_EQ(Play(), "AaBCcbDd");
}
TEST_F(Loading, AFailureIsToldAfterTheWholeGroupAndEndsThePlan) {
  Step<'B'>::seconds = 1;
  Step<'C'>::fails = true;
  EXPECT_EQ(Play(), "AaBCb!C");
}
TEST_F(Loading, OfTwoFailuresTheFirstInThePlanIsTold) {
  Step<'B'>::seconds = 1;
  Step<'B'>::fails = Step<'C'>::fails = true;
  EXPECT_EQ(Play(), "AaBC!B");
}
TEST_F(Loading, AStepWhoseWaitIsGivenUpHasFailed) {
  Step<'B'>::isGivenUp = true;
  EXPECT_EQ(Play(), "AaBCc!a step was given up");
}
TEST_F(Loading, CancellingLetsTheWaitingStepFinish) {
  Step<'A'>::seconds = 1;
  service.PlayLoadingSequence(plan);
  service.CancelLoadOperation();
  RunFor(3);
  EXPECT_EQ(events, "Aa!cancelled");
}

TEST(LoadingCommands, GroupRunsOfParallelSteps) {
  std::vector<std::unique_ptr<ILoadingStep>> steps;
  for (char type : std::string("PSPSPPS")) {
    steps.push_back(std::make_unique<Unknown>());
    steps.back()->Init(type == 'P' ? LoadStepType::Parallel : LoadStepType::Sequential);
  }
  std::string sizes;
  for (auto& command : LoadingService::ProcessLoadingStepToCommand(std::move(steps)))
    sizes += std::to_string(command.size());
  EXPECT_EQ(sizes, "111121");
}
}
