#pragma once
#include <concepts>
#include <optional>
#include <variant>

#include "engine/routine.hpp"

// Tasks: results that arrive later. They run at once, and go on though nobody awaits them; a task that is a
// method of a component, or takes one first, is cancelled with it.
namespace engine {
void LogLostFailure(std::exception_ptr error);

template <class T>
struct TaskState : Counted {
  using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;
  std::optional<Value> value;
  std::exception_ptr error;
  bool seen = false;
  WaitList waiters;

  ~TaskState() override {
    if (error && !seen) LogLostFailure(error);
  }
  bool Done() const { return value || error; }
  void Succeed(Value v) {
    if (Done()) return;
    value.emplace(std::move(v));
    TheScheduler().Raise(waiters);
  }
  void Fail(std::exception_ptr e) {
    if (Done()) return;
    error = std::move(e);
    TheScheduler().Raise(waiters);
  }
};

template <class T>
struct TaskPromise;

template <class T = void>
class [[nodiscard]] Task {
 public:
  using promise_type = TaskPromise<T>;
  using State = TaskState<T>;
  Task() = default;
  explicit Task(Ptr<State> state) : state(std::move(state)) {}

  explicit operator bool() const { return bool(state); }
  bool Done() const { return !state || state->Done(); }
  bool Failed() const { return state && state->error; }
  void Forget() const {}                         // failures still reach the log
  const typename State::Value& Result() const {  // of a finished task
    state->seen = true;
    if (state->error) std::rethrow_exception(state->error);
    return state->value.value();
  }

  struct Awaiter : Wait {
    Ptr<State> state;
    Awaiter(Ptr<State> s) : Wait("a task", std::source_location::current()), state(std::move(s)) {}
    bool await_ready() const noexcept { return !state || state->Done(); }
    template <class P>
    void await_suspend(std::coroutine_handle<P> self) {
      Suspend(self, state->waiters);
    }
    T await_resume() const {
      if constexpr (std::is_void_v<T>) {
        if (state) Task(state).Result();
      } else if constexpr (std::copy_constructible<T>)
        return Task(state).Result();
      else
        return Task(state).Result(), std::move(*state->value);
    }
  };
  Awaiter operator co_await() const { return {state}; }

 private:
  Ptr<State> state;
};

template <class T>
struct TaskPromiseBase : PromiseBase {
  Ptr<TaskState<T>> state = New<TaskState<T>>();
  TaskPromiseBase() {
    strand = New<Strand>(true);
    strand->running = true;
    strand->whenEnded = [state = state] { state->Fail(std::make_exception_ptr(Cancelled())); };
  }
  std::suspend_never initial_suspend() noexcept { return {}; }
  void unhandled_exception() noexcept { state->Fail(std::current_exception()); }
};
template <class T>
struct TaskResult : TaskPromiseBase<T> {
  void return_value(T value) { this->state->Succeed(std::move(value)); }
};
template <>
struct TaskResult<void> : TaskPromiseBase<void> {
  void return_void() { state->Succeed({}); }
};
template <class T>
struct TaskPromise : TaskResult<T> {
  TaskPromise() = default;
  template <class Owner, class... A>
    requires std::derived_from<Owner, RoutineOwner>
  TaskPromise(Owner& owner, A&...) {
    static_cast<RoutineOwner&>(owner).Adopt(*this->strand);
  }
  Task<T> get_return_object() {
    this->strand->bottom = std::coroutine_handle<TaskPromise>::from_promise(*this);
    return Task<T>(this->state);
  }
};

// The other end of a task that code completes by hand. Dropped without an answer it cancels, so that nobody
// waits for ever.
template <class T = void>
class Completion {
 public:
  using Value = typename TaskState<T>::Value;
  Completion() : source(New<Source>()) {}
  Task<T> Get() const { return Task<T>(source->state); }
  void Set(Value value = {}) const { source->state->Succeed(std::move(value)); }
  void Fail(std::exception_ptr error) const { source->state->Fail(std::move(error)); }
  bool Done() const { return source->state->Done(); }

 private:
  struct Source : Counted {
    Ptr<TaskState<T>> state = New<TaskState<T>>();
    ~Source() override { state->Fail(std::make_exception_ptr(Cancelled())); }
  };
  Ptr<Source> source;
};

template <class T>
Task<T> Finished(T value) {
  Completion<T> done;
  done.Set(std::move(value));
  return done.Get();
}
inline Task<> Finished() {
  Completion<> done;
  done.Set();
  return done.Get();
}

// Ends after all have ended, then fails with the first failure in their order.
Task<> WhenAll(std::vector<Task<>> tasks);

// Plain functions on worker threads; what they return or throw continues on the main thread.
void RunOnWorker(std::function<void()> work);
void PostToMain(std::function<void()> run);  // from any thread; wakes the main one
void RunPosted();                            // the world calls it in every frame
// How the main thread sleeps: here, or elsewhere and woken by a bell that any thread may ring.
bool WaitForPosts(std::chrono::milliseconds longest);
void RingForPosts(void (*ring)());
template <class F, class T = std::invoke_result_t<F>>
Task<T> Background(F work) {
  struct Outcome {
    std::optional<typename TaskState<T>::Value> value;
    std::exception_ptr error;
  };
  auto completion = std::make_shared<Completion<T>>();  // touched by the main thread only
  auto task = completion->Get();
  RunOnWorker([completion = std::move(completion), work = std::move(work)]() mutable {
    auto outcome = std::make_shared<Outcome>();
    try {
      if constexpr (std::is_void_v<T>)
        work(), outcome->value.emplace();
      else
        outcome->value.emplace(work());
    } catch (...) {
      outcome->error = std::current_exception();
    }
    PostToMain([completion = std::move(completion), outcome] {
      if (outcome->error)
        completion->Fail(outcome->error);
      else
        completion->Set(std::move(*outcome->value));
    });
  });
  return task;
}
}
