#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace cribbage {
// Pictures and logs of the console are sent around. A tester logs in, links his account and pays, then everything that
// the pages, the saved logs and the terminal tell is searched for what would let a stranger in, or names him.
std::vector<std::string> FindSecrets(const std::filesystem::path& tester);  // a folder made by MakeTester
}
