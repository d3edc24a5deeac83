#pragma once
#include <string>
#include <vector>

#include "base/namespace.hpp"

namespace engine {
// While one of these lives, mistakes in text files are collected instead of logged.
class Findings {
 public:
  Findings();
  ~Findings();
  Findings(const Findings&) = delete;
  static bool Collecting();
  std::vector<std::string> all;

 private:
  std::vector<std::string>* outer;
};

// Loads every template and plays its machines to their end, at time scale 1 and 10: file, line, object, fault.
std::vector<std::string> CheckViews(const std::string& only = {});
std::vector<std::string> CheckedViews(const std::string& only);  // all but parts; throws when `only` is none
}
