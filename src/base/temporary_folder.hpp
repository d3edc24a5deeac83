#pragma once
#include <stdlib.h>

#include <filesystem>
#include <stdexcept>
#include <string>

#include "base/namespace.hpp"

namespace base {
// An empty folder that is gone afterwards.
class TemporaryFolder {
 public:
  TemporaryFolder() {
    std::string name = std::filesystem::temp_directory_path() / "cribbage-XXXXXX";
    if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder can be made");
    path = name;
  }
  TemporaryFolder(const TemporaryFolder&) = delete;
  ~TemporaryFolder() {
    std::error_code stillWritten;  // by a worker that finishes meanwhile
    if (!kept) std::filesystem::remove_all(path, stillWritten);
  }
  void Keep() { kept = true; }
  std::filesystem::path path;

 private:
  bool kept = false;
};
}
