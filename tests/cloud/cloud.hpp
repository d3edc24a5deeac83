#pragma once
#include "base/temporary_folder.hpp"
#include "engine/files.hpp"
#include "services/cloud_service.hpp"
#include "tests/engine/run.hpp"

// The clock moves only while the code under test pauses; real servers answer in their own time.
template <class T>
const T& StepUntilDone(const engine::Task<T>& task) {
  const auto start = std::chrono::steady_clock::now();
  while (!task.Done() && std::chrono::steady_clock::now() - start < std::chrono::seconds(60)) {
    const auto waits = engine::TheScheduler().WaitsNow();
    const bool pauses = std::any_of(waits.begin(), waits.end(), [](auto& wait) { return wait.what == "real time"; });
    engine::TheWorld().Step(pauses ? .5 : 0);
    if (!pauses) std::this_thread::yield();
  }
  if (!task.Done()) throw std::runtime_error(TheWaits());
  return task.Result();
}

// A data folder of its own.
struct CloudTest : testing::Test {
  CloudTest() { engine::SetDataFolder(folder.path); }
  base::TemporaryFolder folder;
};
