/*
 * Shares the numbered parts of a job between this thread and workers: each takes the next number
 * until none is left, and the caller waits for the last part to finish.
 */
#include "engine/parallel.hpp"

#include <atomic>
#include <thread>

#include "engine/workers.hpp"

namespace engine {
struct ParallelJob {
  std::function<void(int)> work;
  int parts;
  std::atomic<int> next{0}, done{0};
  void Help() {
    for (int part = next++; part < parts; part = next++) {
      work(part);
      if (++done == parts) done.notify_all();
    }
  }
};

static bool alone = false;
void WorkAlone() { alone = true; }

void InParallel(int parts, const std::function<void(int part)>& work) {
  static const int cores = std::clamp(int(std::thread::hardware_concurrency()), 1, 5);
  const int hands = alone ? 1 : cores;
  // Shared, with its own copy of work, because a late helper may run after InParallel has
  // returned.
  const auto job = std::make_shared<ParallelJob>();
  job->work = work;
  job->parts = parts;
  // A helper that comes too late finds nothing left; nobody waits for one that is busy elsewhere.
  for (int i = 1; i < std::min(hands, parts); ++i) HelpOnWorker([job] { job->Help(); });
  job->Help();
  for (int done = job->done; done < parts; done = job->done) job->done.wait(done);
}
}
