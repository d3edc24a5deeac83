#pragma once
#include <chrono>
#include <functional>

namespace engine {
// Stands first in main: when it ends, so do the workers, before anything that they use.
struct WorkingHours {
  ~WorkingHours();
};

// Until all that was given to workers is done: for players whose time runs faster than that of the machine.
void WaitForWorkers(std::chrono::milliseconds longest = std::chrono::hours(1));

// Before all that waits, when the main thread asks: it stands still until this is done.
void HelpOnWorker(std::function<void()> work);
}
