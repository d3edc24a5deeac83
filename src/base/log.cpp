#include "base/log.hpp"

#include <cstdio>

namespace base {
static void ToConsole(LogKind, const std::string& line) { fmt::print(stderr, "{}\n", line); }

LogKind Log::threshold = LogKind::Warning;
static Log::Listener logListener = ToConsole;

Log::Listener Log::SetListener(Listener listener, LogKind from) {
  threshold = listener ? from : LogKind::Warning;
  return std::exchange(logListener, listener ? std::move(listener) : Listener(ToConsole));
}

void Log::Write(LogKind kind, const std::string& line) { logListener(kind, line); }

bool Guarded(const char* what, const std::function<void()>& run) {
  try {
    run();
    return true;
  } catch (const std::exception& error) {
    LogError("{}: {}", what, error.what());
  } catch (...) {
    LogError("{}: unknown error", what);
  }
  return false;
}
}
