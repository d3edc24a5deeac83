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
  ~TestFolder() { std::filesystem::remove_all(path); }
  std::filesystem::path path;
};
