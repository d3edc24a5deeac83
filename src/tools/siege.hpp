#pragma once
#include <atomic>
#include <string>
#include <thread>
#include <vector>

namespace tools {
// Guests with a script who want everybody else to wait for the accounts, until it ends.
class Siege {
 public:
  static std::vector<std::string> Ways();
  Siege(const std::string& way, uint16_t port, int addresses);
  ~Siege();
  std::atomic<int> letters = 0;  // that were answered

 private:
  std::vector<std::jthread> besiegers;
};
}
