#pragma once
#include <deque>

#include "base/event.hpp"

namespace cribbage {
// Keeps the newest lines of the log, for testers only.
class DebugListener {
 public:
  static constexpr int kCharacters = 10000;
  struct Statement {
    LogKind kind;
    std::string text;  // with the tag of its colour
    int length;
  };
  static inline Event<> onNewLogEntry, onNewLogErrorEntry;

  static void Start();  // nothing happens when nobody tests
  static void Stop();
  static std::string Console();
  static const std::deque<Statement>& Statements() { return loggedStatements; }
  static int ErrorCount() { return errorCount; }
  static void CleanErrorCount();
  static void Clear();

 private:
  static void Hear(LogKind kind, const std::string& line);  // on any thread
  static void HandleLog(LogKind kind, const std::string& message, const std::string& stackTrace);
  static inline std::deque<Statement> loggedStatements;
  static inline int errorCount = 0, characterCount = 0;
};
}
