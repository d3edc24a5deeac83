#pragma once
#include "engine/childrun.hpp"
#include "tests/services/backend/backend.hpp"

// Each in a process of its own, on the same folder.
inline std::vector<std::string> AtTheSameMoment(int count, const std::function<std::string(int number)>& run) {
  const auto moment = std::chrono::steady_clock::now() + std::chrono::milliseconds(30);
  std::vector<std::unique_ptr<engine::ChildRun>> children;
  for (int i = 0; i < count; ++i)
    children.push_back(std::make_unique<engine::ChildRun>([&, i] {
      while (std::chrono::steady_clock::now() < moment) std::this_thread::yield();
      return run(i);
    }));
  std::vector<std::string> results;
  for (auto& child : children) results.push_back(child->Result());
  std::sort(results.begin(), results.end());
  return results;
}
