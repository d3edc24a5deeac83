#include "engine/routine.hpp"

#include "base/log.hpp"
#include "engine/time.hpp"

namespace engine {
Scheduler& TheScheduler() {
  static Scheduler scheduler;
  return scheduler;
}

Strand::Strand(bool isTask) : isTask(isTask), index(TheScheduler().strands.size()) {
  TheScheduler().strands.push_back(this);
}
Strand::~Strand() {
  auto& all = TheScheduler().strands;
  all.back()->index = index;
  all[index] = all.back();
  all.pop_back();
}

void Strand::Cancel() {
  if (std::exchange(cancelled, true) || !bottom) return;
  if (!running) Finish();
}

void Strand::Resume(std::coroutine_handle<> leaf) {
  Ptr<Strand> keep(this);
  running = true;
  leaf.resume();
  TheScheduler().Sweep();
}

static void LogFailure(std::exception_ptr error, const RoutineOwner* owner) {
  try {
    std::rethrow_exception(error);
  } catch (const Cancelled&) {
  } catch (const std::exception& e) {
    LogError("a routine failed: {} {}", e.what(), owner ? owner->OwnerName() : "");
  } catch (...) {
    LogError("a routine failed {}", owner ? owner->OwnerName() : "");
  }
}

void Strand::Finish() {
  Ptr<Strand> keep(this);
  const auto frame = std::exchange(bottom, {});
  if (!frame) return;
  if (error) LogFailure(error, owner);
  if (owner) std::erase_if(owner->strands, [&](auto& strand) { return strand == this; });
  owner = nullptr;
  const auto tell = std::exchange(whenEnded, {});
  frame.destroy();
  if (tell) tell();
}

std::coroutine_handle<> PromiseBase::Next() noexcept {
  if (parent) return parent;
  strand->running = false;
  strand->error = error;
  // Its frame is still on the stack: whoever resumed it destroys it.
  TheScheduler().ended.push_back(strand);
  return std::noop_coroutine();
}

void Wait::Suspend(std::coroutine_handle<> self, Ptr<Strand> of, WaitList& in) {
  leaf = self;
  strand = std::move(of);
  strand->running = false;
  since = TheClock().Real();
  Enter(in);
  if (strand->cancelled) TheScheduler().ended.push_back(strand);
}

void Wait::Enter(WaitList& in) {
  list = &in;
  round = TheScheduler().round;
  strand->at = this;
  previous = in.last;
  next = nullptr;
  (in.last ? in.last->next : in.first) = this;
  in.last = this;
}

void Wait::Leave() {
  if (!list) return;
  (previous ? previous->next : list->first) = next;
  (next ? next->previous : list->last) = previous;
  list = nullptr;
  strand->at = nullptr;
}

Wait::~Wait() {
  Leave();
  if (TheScheduler().asked == this) TheScheduler().asked = nullptr;
}

// Runs what stood in the list at the start; what enters meanwhile waits for the next time.
void Scheduler::Run(WaitList& list) {
  Sweep();  // nobody goes on whose owner has ended meanwhile
  ++round;
  while (list.first && list.first->round != round) {
    Wait* wait = list.first;
    asked = wait;
    bool ready = true;
    std::exception_ptr failure;
    try {
      ready = wait->Ready();
    } catch (...) {
      failure = std::current_exception();
    }
    if (!std::exchange(asked, nullptr)) continue;  // the condition ended its own routine
    wait->failure = failure;
    wait->Leave();
    if (ready)
      Ptr<Strand>(wait->strand)->Resume(wait->leaf);
    else
      wait->Enter(list);
  }
}

void Scheduler::RunFrame() {
  Run(frames);
  RunReady();
}
void Scheduler::RunFrameEnd() {
  Run(frameEnds);
  RunReady();
}
void Scheduler::RunReady() {
  while (ready.first) Run(ready);
}
void Scheduler::Raise(WaitList& list) {
  while (Wait* wait = list.first) {
    wait->Leave();
    wait->Enter(ready);
  }
}
void Scheduler::Sweep() {
  while (!ended.empty()) {
    const auto strand = std::move(ended.back());
    ended.pop_back();
    if (!strand->running) strand->Finish();
  }
}
void Scheduler::CancelAll() {
  for (auto& strand : std::vector<Ptr<Strand>>(strands.begin(), strands.end())) strand->Cancel();
  Sweep();
}

std::vector<Waiting> Scheduler::WaitsNow() const {
  std::vector<Waiting> all;
  for (auto* strand : strands) {
    if (!strand->at) continue;
    const Wait& wait = *strand->at;
    std::string_view file = wait.where.file_name();
    if (auto src = file.rfind("src/"); src != file.npos) file.remove_prefix(src);
    all.push_back({wait.what, fmt::format("{}:{}", file, wait.where.line()),
                   strand->owner ? strand->owner->OwnerName() : std::string(strand->isTask ? "a task" : ""),
                   TheClock().Real() - wait.since});
  }
  std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.seconds > b.seconds; });
  return all;
}
std::string Scheduler::Report() const {
  std::string text;
  for (auto& w : WaitsNow()) text += fmt::format("{:8.2f} s  {} at {} {}\n", w.seconds, w.what, w.where, w.owner);
  return text;
}

Seconds::Seconds(double seconds, std::source_location where)
    : Wait("game time", where), end(TheClock().Now() + seconds) {}
bool Seconds::Ready() { return TheClock().Now() >= end - 1e-9; }
RealSeconds::RealSeconds(double seconds, std::source_location where)
    : Wait("real time", where), end(TheClock().Real() + seconds) {}
bool RealSeconds::Ready() { return TheClock().Real() >= end - 1e-9; }

void RoutineOwner::Adopt(Strand& strand) {
  strand.owner = this;
  strands.push_back(&strand);
}

RoutineHandle RoutineOwner::StartRoutine(Routine routine) {
  RoutineHandle started;
  if (!routine.handle) return started;
  started.state = New<RoutineHandle::State>();
  const auto strand = New<Strand>(false);
  const auto frame = std::exchange(routine.handle, {});
  frame.promise().strand = strand;
  strand->bottom = frame;
  strand->whenEnded = [state = started.state] {
    state->strand = nullptr;
    TheScheduler().Raise(state->waiters);
  };
  started.state->strand = strand.get();
  Adopt(*strand);
  strand->Resume(frame);
  return started;
}

void RoutineOwner::Stop(bool tasksToo) {
  for (auto& strand : std::vector(strands))
    if (tasksToo || !strand->isTask) strand->Cancel();
}
void RoutineOwner::StopAllRoutines() { Stop(false); }
void RoutineOwner::StopEverything() {
  Stop(true);
  for (auto& strand : strands) strand->owner = nullptr;  // one that still runs ends at its next wait
  strands.clear();
}

RoutineOwner& SharedHost() {
  static RoutineOwner host;
  return host;
}
}
