#pragma once
#include <optional>
#include <string>

#include "base/archive.hpp"

namespace services {
// Both social networks on this machine. Who can log in stands in the back end's data, under "testUsers".
struct LocalSocial {
  // Logs that user in without asking; also "cancel" and "fail". Empty: the phone's sheet asks.
  static std::string answer;
  static void Answer(const std::string& text);  // throws for somebody unknown
  static const Json& User(const std::string& name);
  static std::filesystem::path Photos();  // what was posted
};
}
