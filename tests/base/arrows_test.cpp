#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>

// Folders include only what stands below them.
struct Arrow {
  const char *folder, *mayInclude;
};
static const Arrow arrows[] = {
    {"base", "base"},
    {"core", "base|core"},
    {"engine", "base|engine"},
    {"services", "base|engine|services"},
};

TEST(Arrows, PointDown) {
  const std::regex include(R"-(\s*#include "(\w+)/.*)-");
  for (auto& [folder, allowed] : arrows) {
    const std::filesystem::path root = std::string(SOURCE_DIR "/src/") + folder;
    if (!std::filesystem::exists(root)) continue;
    for (auto& entry : std::filesystem::recursive_directory_iterator(root)) {
      if (!entry.is_regular_file()) continue;
      std::ifstream file(entry.path());
      std::smatch found;
      for (std::string line; std::getline(file, line);)
        if (std::regex_match(line, found, include))
          EXPECT_TRUE(std::regex_match(found[1].str(), std::regex(allowed))) << entry.path() << ": " << line;
    }
  }
}
