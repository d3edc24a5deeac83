#pragma once
#include <coroutine>
#include <exception>
#include <functional>
#include <source_location>
#include <string>
#include <vector>

#include "base/counted.hpp"
#include "engine/living.hpp"

// Routines: coroutines of the main thread that wait for frames, seconds, conditions, other routines and tasks.
namespace engine {
class Wait;
class RoutineOwner;

// What reaches those who wait for something that was given up.
struct Cancelled : std::exception {
  const char* what() const noexcept override { return "cancelled"; }
};

// One line of execution: a routine or a task with all that it awaits below it.
class Strand : public Counted {
 public:
  explicit Strand(bool isTask);
  ~Strand() override;
  void Cancel();  // one that runs right now ends at its next wait
  void Resume(std::coroutine_handle<> leaf);

  const bool isTask;
  std::coroutine_handle<> bottom;
  RoutineOwner* owner = nullptr;
  Wait* at = nullptr;
  bool running = false, cancelled = false;
  std::exception_ptr error;
  std::function<void()> whenEnded;

 private:
  friend class Scheduler;
  void Finish();
  size_t index;
};

struct PromiseBase {
  Ptr<Strand> strand;
  std::coroutine_handle<> parent;
  std::exception_ptr error;
  struct Final {
    bool await_ready() noexcept { return false; }
    template <class P>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<P> self) noexcept {
      return self.promise().Next();
    }
    void await_resume() noexcept {}
  };
  Final final_suspend() noexcept { return {}; }
  void unhandled_exception() noexcept { error = std::current_exception(); }
  std::coroutine_handle<> Next() noexcept;  // the one who awaits this, or nobody
};

class [[nodiscard]] Routine {
 public:
  struct promise_type : PromiseBase {
    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    void return_void() noexcept {}
  };
  Routine() = default;
  Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(handle, other.handle);
    return *this;
  }
  ~Routine() {
    if (handle) handle.destroy();
  }

  struct Awaiter {
    std::coroutine_handle<promise_type> child;
    bool await_ready() const noexcept { return !child || child.done(); }
    template <class P>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<P> self) noexcept {
      child.promise().strand = self.promise().strand;
      child.promise().parent = self;
      return child;
    }
    void await_resume() const {
      if (child && child.promise().error) std::rethrow_exception(child.promise().error);
    }
  };
  Awaiter operator co_await() const noexcept { return {handle}; }

 private:
  friend class RoutineOwner;
  explicit Routine(std::coroutine_handle<promise_type> h) : handle(h) {}
  std::coroutine_handle<promise_type> handle;
};

struct WaitList {
  Wait *first = nullptr, *last = nullptr;
};

#define WAIT_FROM_HERE std::source_location where = std::source_location::current()

// A place where a coroutine stands still, known by name to the list of what the game waits for.
class Wait {
 public:
  Wait(const Wait&) = delete;
  bool await_ready() const noexcept { return false; }
  void await_resume() const {
    if (failure) std::rethrow_exception(failure);
  }

 protected:
  Wait(const char* what, std::source_location where) : what(what), where(where) {}
  ~Wait();
  template <class P>
  void Suspend(std::coroutine_handle<P> self, WaitList& in) {
    Suspend(self, self.promise().strand, in);
  }
  virtual bool Ready() { return true; }  // asked once a frame

 private:
  friend class Scheduler;
  void Suspend(std::coroutine_handle<> self, Ptr<Strand> of, WaitList& in);
  void Enter(WaitList& in);
  void Leave();

  std::exception_ptr failure;
  const char* what;
  std::source_location where;
  double since = 0;
  std::coroutine_handle<> leaf;
  Ptr<Strand> strand;
  WaitList* list = nullptr;
  Wait *next = nullptr, *previous = nullptr;
  long round = 0;
};

struct Waiting {
  std::string what, where, owner;
  double seconds;
};

// Resumes what is due; the world calls it in every frame.
class Scheduler {
 public:
  WaitList frames, frameEnds, ready;
  void RunFrame();
  void RunFrameEnd();
  void RunReady();
  void Raise(WaitList& list);             // all in it go on in this frame
  std::vector<Waiting> WaitsNow() const;  // the longest first
  std::string Report() const;             // the same, one line each
  void CancelAll();

 private:
  friend class Wait;
  friend class Strand;
  friend struct PromiseBase;
  void Run(WaitList& list);
  void Sweep();
  std::vector<Strand*> strands;
  std::vector<Ptr<Strand>> ended;
  Wait* asked = nullptr;
  long round = 0;
};
Scheduler& TheScheduler();

struct NextFrame : Wait {
  explicit NextFrame(WAIT_FROM_HERE) : Wait("the next frame", where) {}
  template <class P>
  void await_suspend(std::coroutine_handle<P> self) {
    Suspend(self, TheScheduler().frames);
  }
};
struct EndOfFrame : Wait {
  explicit EndOfFrame(WAIT_FROM_HERE) : Wait("the end of the frame", where) {}
  template <class P>
  void await_suspend(std::coroutine_handle<P> self) {
    Suspend(self, TheScheduler().frameEnds);
  }
};
// Game time; 0 seconds are one frame.
struct Seconds : Wait {
  explicit Seconds(double seconds, WAIT_FROM_HERE);
  template <class P>
  void await_suspend(std::coroutine_handle<P> self) {
    Suspend(self, TheScheduler().frames);
  }
  bool Ready() override;
  double end;
};
struct RealSeconds : Wait {
  explicit RealSeconds(double seconds, WAIT_FROM_HERE);
  template <class P>
  void await_suspend(std::coroutine_handle<P> self) {
    Suspend(self, TheScheduler().frames);
  }
  bool Ready() override;
  double end;
};
template <class F>
struct Until : Wait {
  explicit Until(F condition, WAIT_FROM_HERE) : Wait("a condition", where), condition(std::move(condition)) {}
  bool await_ready() { return condition(); }
  template <class P>
  void await_suspend(std::coroutine_handle<P> self) {
    Suspend(self, TheScheduler().frames);
  }
  bool Ready() override { return condition(); }
  F condition;
};

// A started routine: stop it, or `co_await handle.Ended()`, which goes on however it ended.
class RoutineHandle {
 public:
  struct State : Counted {
    Strand* strand = nullptr;
    WaitList waiters;
  };
  struct Awaiter : Wait {
    Ptr<State> state;
    Awaiter(Ptr<State> state, std::source_location where) : Wait("a routine", where), state(std::move(state)) {}
    bool await_ready() const noexcept { return !state || !state->strand; }
    template <class P>
    void await_suspend(std::coroutine_handle<P> self) {
      Suspend(self, state->waiters);
    }
  };
  bool Running() const { return state && state->strand; }
  void Stop() {
    if (Running()) state->strand->Cancel();
  }
  Awaiter Ended(WAIT_FROM_HERE) const { return {state, where}; }

 private:
  friend class RoutineOwner;
  Ptr<State> state;
};

// Whoever runs routines: components, services, the shared host. They end with their owner.
class RoutineOwner {
 public:
  RoutineOwner() = default;
  RoutineOwner(const RoutineOwner&) = delete;
  virtual ~RoutineOwner() { StopEverything(); }

  RoutineHandle StartRoutine(Routine routine);  // runs at once to its first wait
  void StopAllRoutines();
  virtual std::string OwnerName() const { return {}; }

 protected:
  void StopEverything();  // tasks of its methods too

 private:
  friend class Strand;
  template <class T>
  friend struct TaskPromise;
  void Adopt(Strand& strand);
  void Stop(bool tasksToo);
  std::vector<Ptr<Strand>> strands;
};
RoutineOwner& SharedHost();  // outlives scenes
}
