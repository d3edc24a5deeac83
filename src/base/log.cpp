#include "base/log.hpp"

#include <cstdio>

namespace base {
// Where nobody can write any more, as on a full disk, the game goes on all the same.
void Log::ToTerminal(LogKind, const std::string& line) { std::fputs((line + '\n').c_str(), stderr); }

LogKind Log::threshold = LogKind::Warning;
static Log::Listener logListener = Log::ToTerminal;

Log::Listener Log::SetListener(Listener listener, LogKind from) {
  threshold = listener ? from : LogKind::Warning;
  return std::exchange(logListener, listener ? std::move(listener) : Listener(ToTerminal));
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
