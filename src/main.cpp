#include "app/StartOptions.hpp"
#include "base/log.hpp"

int main(int count, char** words) {
  // The game speaks to its logs, not to the terminal it was started from.
  base::Log::SetListener([](base::LogKind, const std::string& line) { fmt::print(stderr, "{}\n", line); },
                         base::LogKind::Error);
  try {
    const cribbage::StartOptions options({words + 1, words + count});
    options.Apply();
    return engine::RunWindow({.title = "Cribbage", .width = options.width, .height = options.height}, options.scene);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 2;
  }
}
