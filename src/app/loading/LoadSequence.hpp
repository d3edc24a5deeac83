#pragma once
#include <exception>
#include <memory>
#include <typeindex>
#include <vector>

#include "base/enums.hpp"
#include "engine/task.hpp"

namespace cribbage {
ENUMERATION(LoadStepType, Parallel, Sequential)

// Given to every step; asked when it starts.
struct CancellationToken {
  std::shared_ptr<bool> requested = std::make_shared<bool>(false);
};

class ILoadingStep {
 public:
  virtual ~ILoadingStep() = default;
  virtual cribbage::LoadStepType LoadStepType() const = 0;
  virtual void Init(cribbage::LoadStepType type) = 0;
  virtual engine::Task<> Start(CancellationToken token) = 0;
};

// The base of every step: it says that it starts, and waits for the work of its subclass.
class LoadingStep : public ILoadingStep {
 public:
  cribbage::LoadStepType LoadStepType() const override { return loadStepType; }
  void Init(cribbage::LoadStepType type) override { loadStepType = type; }
  engine::Task<> Start(CancellationToken token) override;

 protected:
  virtual engine::Task<> StartInternal() = 0;

 private:
  cribbage::LoadStepType loadStepType = cribbage::LoadStepType::Parallel;
  CancellationToken cancellationToken;
};

class IErrorHandler {
 public:
  virtual ~IErrorHandler() = default;
  virtual void SendError(std::exception_ptr error) = 0;
};

struct StepInfo {
  std::optional<std::type_index> StepType;
  cribbage::LoadStepType LoadStepType;
};

// The plan, written in the order in which it is carried out.
class LoadSequence {
 public:
  explicit LoadSequence(std::shared_ptr<IErrorHandler> errorHandler = {}) : errorHandler(std::move(errorHandler)) {}
  template <class T>
  LoadSequence&& Sequential() && {
    Steps.push_back({typeid(T), LoadStepType::Sequential});
    return std::move(*this);
  }
  template <class T>
  LoadSequence&& Parallel() && {
    Steps.push_back({typeid(T), LoadStepType::Parallel});
    return std::move(*this);
  }
  std::vector<StepInfo> Steps;
  std::shared_ptr<IErrorHandler> errorHandler;
};

class ILoadingQueueContainer {
 public:
  virtual ~ILoadingQueueContainer() = default;
  virtual LoadSequence GetLoadingQueue() = 0;
};

class ILoadingStepFactory {
 public:
  virtual ~ILoadingStepFactory() = default;
  virtual std::unique_ptr<ILoadingStep> TryCreateLoadingStep(const StepInfo& info) = 0;  // null for an unknown class
};
}
