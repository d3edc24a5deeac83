#pragma once
#include <stdlib.h>

#include <filesystem>
#include <string>

// A folder for one test, gone afterwards.
struct TestFolder {
  TestFolder() {
    std::string name = std::filesystem::temp_directory_path() / "cribbage-XXXXXX";
    path = mkdtemp(name.data());
  }
  TestFolder(const TestFolder&) = delete;
  ~TestFolder() {
    std::error_code stillWritten;  // by a worker that finishes meanwhile
    std::filesystem::remove_all(path, stillWritten);
  }
  std::filesystem::path path;
};
