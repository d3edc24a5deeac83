#include "app/loading/LoadingService.hpp"

#include "app/logs/EventLogs.hpp"
#include "base/log.hpp"
#include "base/type_name.hpp"
#include "engine/fullrate.hpp"

namespace cribbage {
engine::Task<> LoadingStep::Start(CancellationToken token) {
  cancellationToken = token;
  if (*token.requested) throw engine::Cancelled();
  const auto line = "[LoadingQueueService] Type LoadingStep Start " + TypeName(typeid(*this));
  LogUtils::Log(line, "red");
  LogWarning("{}", line);
  co_await StartInternal();
}

LoadingService::Commands LoadingService::ProcessLoadingStepToCommand(std::vector<std::unique_ptr<ILoadingStep>> steps) {
  Commands commands;
  bool joins = false;
  for (auto& step : steps) {
    const bool isParallel = step->LoadStepType() == LoadStepType::Parallel;
    if (!joins || !isParallel) commands.emplace_back();
    joins = isParallel;
    commands.back().push_back(std::move(step));
  }
  return commands;
}

void LoadingService::PlayLoadingSequence(ILoadingQueueContainer& container) {
  cancellation = {};
  const LoadSequence sequence = container.GetLoadingQueue();
  std::vector<std::unique_ptr<ILoadingStep>> steps;
  for (auto& info : sequence.Steps)
    if (auto step = loadingStepFactory->TryCreateLoadingStep(info)) {
      step->Init(info.LoadStepType);
      steps.push_back(std::move(step));
    }
  commands = std::make_shared<Commands>(ProcessLoadingStepToCommand(std::move(steps)));
  Play(commands, cancellation, sequence.errorHandler).Forget();
}

static engine::Task<> ExecuteCommand(const LoadingService::Command& command, CancellationToken token) {
  std::vector<engine::Task<>> started;
  for (auto& step : command) started.push_back(step->Start(token));
  return engine::WhenAll(std::move(started));
}

engine::Task<> LoadingService::Play(std::shared_ptr<Commands> commands, CancellationToken token,
                                    std::shared_ptr<IErrorHandler> errorHandler) {
  const engine::FullRate sooner;  // some steps wait for frames
  std::exception_ptr failure;
  try {
    if (commands->empty()) throw std::runtime_error("the loading sequence has no steps");
    for (auto& command : *commands) co_await ExecuteCommand(command, token);
  } catch (const engine::Cancelled&) {
    // A step whose own wait was given up has failed like any other.
    failure = *token.requested ? std::current_exception()
                               : std::make_exception_ptr(std::runtime_error("a step was given up"));
  } catch (...) {
    failure = std::current_exception();
  }
  if (!failure) co_return;
  if (errorHandler) errorHandler->SendError(failure);
  *token.requested = true;
}
}
