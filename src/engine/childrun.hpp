#pragma once
#include <functional>
#include <string>

namespace engine {
// Runs something in a copy of this process, for what would leave traces in it. Call it before threads are started.
class ChildRun {
 public:
  explicit ChildRun(const std::function<std::string()>& run);
  ChildRun(const ChildRun&) = delete;
  ~ChildRun();
  std::string Result();  // waits for it; throws what it has thrown, or that it crashed

 private:
  int child = 0, end = -1;
};
}
