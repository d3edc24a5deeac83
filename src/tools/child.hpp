#pragma once
#include <cstdio>
#include <optional>
#include <string>
#include <vector>

namespace tools {
// This program once more, or another one that is built beside it, as a process that can be listened to and killed.
class Child {
 public:
  explicit Child(std::vector<std::string> words, const std::string& program = {});
  Child(const Child&) = delete;
  ~Child();
  std::optional<std::string> Line();  // the next one it prints; none at its end, or when it was cut off
  void Kill();
  int Wait();  // for its end: its code, or below 0 the signal that ended it

 private:
  int process = 0;
  FILE* told = nullptr;
};
}
