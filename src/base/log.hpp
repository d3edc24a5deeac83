#pragma once
#include <fmt/format.h>

#include <concepts>
#include <functional>
#include <string>

#include "base/enums.hpp"

namespace base {
ENUMERATION(LogKind, Debug, Info, Warning, Error)

// One listener hears every line; a line's text is only built when somebody listens.
class Log {
 public:
  using Listener = std::function<void(LogKind, const std::string&)>;
  static Listener SetListener(Listener listener, LogKind from = LogKind::Debug);  // returns the one before
  static void ToTerminal(LogKind kind, const std::string& line);                  // hears when nobody else does
  static bool Hears(LogKind kind) { return kind >= threshold; }
  static void Write(LogKind kind, const std::string& line);

 private:
  static LogKind threshold;
};

template <class... A>
void LogLine(LogKind kind, fmt::format_string<const A&...> text, const A&... args) {
  if (Log::Hears(kind)) Log::Write(kind, fmt::format(text, args...));
}
template <class... A>
void LogDebug(fmt::format_string<const A&...> text, const A&... args) {
  LogLine(LogKind::Debug, text, args...);
}
template <class... A>
void LogInfo(fmt::format_string<const A&...> text, const A&... args) {
  LogLine(LogKind::Info, text, args...);
}
template <class... A>
void LogWarning(fmt::format_string<const A&...> text, const A&... args) {
  LogLine(LogKind::Warning, text, args...);
}
template <class... A>
void LogError(fmt::format_string<const A&...> text, const A&... args) {
  LogLine(LogKind::Error, text, args...);
}

// For lines that are costly to put together.
template <std::invocable F>
void LogDebug(F text) {
  if (Log::Hears(LogKind::Debug)) Log::Write(LogKind::Debug, text());
}

// Runs what must not stop its caller; an error is logged with `what`, and false returned.
bool Guarded(const char* what, const std::function<void()>& run);
}
