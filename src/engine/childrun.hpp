#pragma once
#include <functional>
#include <string>
#include <vector>

namespace engine {
// Runs something in a copy of this process, for what would leave traces in it. Call it before threads are started.
class ChildRun {
 public:
  explicit ChildRun(const std::function<std::string()>& run);
  ChildRun(const ChildRun&) = delete;
  ~ChildRun();
  std::string Result();  // waits for it; throws what it has thrown, or "crashed", "killed"

 private:
  int child = 0, end = -1;
};

// Runs parts 0 to count - 1, as many at a time as there are cores, and hands on their results in this order. What is
// thrown becomes a line of its own behind `names[part]`.
void InProcesses(const std::vector<std::string>& names, const std::function<std::string(size_t part)>& run,
                 const std::function<void(size_t part, const std::string& line)>& hear);
}
