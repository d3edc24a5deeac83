#include <unistd.h>

#include <sstream>

#include "base/log.hpp"
#include "base/random.hpp"
#include "base/type_name.hpp"
#include "engine/files.hpp"
#include "engine/input.hpp"
#include "engine/robot.hpp"
#include "engine/screen.hpp"
#include "engine/world.hpp"
#include "services/backend/backend.hpp"
#include "start/ApplicationEntryPoint.hpp"
#include "start/StartApplicationLoadingQueue.hpp"
#include "start/StartOptions.hpp"
#include "tools/command.hpp"
#include "tools/disturbance.hpp"

namespace cribbage {
namespace {
double SinceProcessBegan() {
  std::string word, stat = engine::ReadFile("/proc/self/stat").value_or("");
  std::istringstream fields(stat.substr(stat.rfind(')') + 1));
  for (int i = 0; i < 20; ++i) fields >> word;
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return double(now.tv_sec) + double(now.tv_nsec) / 1e9 - std::stod(word) / double(sysconf(_SC_CLK_TCK));
}
void Tell(const std::string& what, double seconds) {
  fmt::print("{:45} {:8.1f} ms\n", what, seconds * 1000);
  std::fflush(stdout);
}

// A step of the real plan that tells how long it took, or fails when it is told to.
class WatchedStep : public ILoadingStep {
 public:
  WatchedStep(std::unique_ptr<ILoadingStep> real, std::string name, bool fails)
      : real(std::move(real)), name(std::move(name)), fails(fails) {}
  cribbage::LoadStepType LoadStepType() const override { return real->LoadStepType(); }
  void Init(cribbage::LoadStepType type) override { real->Init(type); }
  engine::Task<> Start(CancellationToken token) override {
    const double begun = engine::TheClock().SinceStart();
    if (fails) throw std::runtime_error(name + " was made to fail");
    co_await real->Start(token);
    Tell(name, engine::TheClock().SinceStart() - begun);
  }

 private:
  std::unique_ptr<ILoadingStep> real;
  std::string name;
  bool fails;
};
struct WatchingFactory : ILoadingStepFactory {
  explicit WatchingFactory(std::string failing) : failing(std::move(failing)) {}
  std::unique_ptr<ILoadingStep> TryCreateLoadingStep(const StepInfo& info) override {
    const auto name = TypeName(*info.StepType);
    return std::make_unique<WatchedStep>(LoadingServiceFactory().TryCreateLoadingStep(info), name, name == failing);
  }
  std::string failing;
};

// What a player can do something on; empty while the game is loading.
std::string Screen() {
  const std::string scene =
      engine::TheWorld().Find("StartFailedDialog") ? "StartFailedDialog" : engine::TheWorld().ActiveScene();
  return scene == "Loading" || engine::Robot().Reachable().empty() ? "" : scene;
}
engine::Routine WaitForOtherScreen(std::string before) {
  const double latest = engine::TheClock().Real() + 30;
  co_await engine::Until([&] {
    const auto now = Screen();
    return (!now.empty() && now != before) || engine::TheClock().Real() > latest;
  });
  if (engine::TheClock().Real() <= latest) co_return;
  fmt::print("the game waits for:\n{}\n", engine::TheScheduler().Report());
  std::fflush(stdout);
  _exit(1);
}

engine::Routine PlayStart(bool goesOn) {
  co_await WaitForOtherScreen("");
  const std::string first = Screen();
  Tell(first, SinceProcessBegan());
  if (const engine::Ref<engine::Object> guest(engine::Robot().Find("PlayAsGuest")); guest && goesOn) {
    co_await engine::Until([guest] { return !guest || !engine::HasJustOpened(*guest); });
    const engine::Vec at = guest->Bounds().Center();
    engine::TheInput().Press(at);
    co_await engine::Seconds(.1);
    engine::TheInput().Release(at);
    co_await WaitForOtherScreen(first);
    co_await engine::Seconds(.5);  // the new game is saved, and a later start goes on with it
  }
  engine::TheWorld().isOver = true;
}
}
}

COMMAND(start, "start [--disturb SEED] [what ./play takes]",
        "starts the game unseen and tells how long each step took") {
  using namespace cribbage;
  services::Backend::threaded = true;  // as in the game
  const long seed = arguments.Number("--disturb", 0);
  const StartOptions options(arguments.ForTheGame());
  std::optional<tools::Disturbance> disturbance;
  if (seed) {
    disturbance.emplace(uint64_t(seed), options.data);
    fmt::print("{}\n", disturbance->Text());
  }
  Log::SetListener([](LogKind, const std::string& line) { std::puts(line.c_str()); }, LogKind::Error);
  const std::string scene = options.Apply();
  if (disturbance) disturbance->DisturbServices();
  ApplicationEntryPoint::makeFactory = [&] {
    return std::make_unique<WatchingFactory>(disturbance ? disturbance->FailingStep() : "");
  };
  alarm(60);  // a game that hangs ends too
  engine::SharedHost().StartRoutine(PlayStart(seed % 2));
  return engine::RunWindow({.hidden = true}, scene);
}
