#include "debug/DebugListener.hpp"

#include "app/AppController.hpp"
#include "base/unicode.hpp"
#include "debug/LogText.hpp"
#include "debug/StackTrace.hpp"
#include "engine/task.hpp"

namespace cribbage {
// Whoever listened before goes on hearing what he wanted to, and no more.
static Log::Listener before;
static LogKind beforeFrom;
static bool isStarted = false;
static std::thread::id mainThread;

void DebugListener::Start() {
  if (isStarted || !AppController::IsDebug()) return;
  isStarted = true;
  mainThread = std::this_thread::get_id();
  beforeFrom = LogKind::Debug;
  while (beforeFrom < LogKind::Error && !Log::Hears(beforeFrom)) beforeFrom = LogKind(int(beforeFrom) + 1);
  before = Log::SetListener(Hear, std::min(beforeFrom, LogKind::Info));
}
void DebugListener::Stop() {
  if (std::exchange(isStarted, false)) Log::SetListener(std::exchange(before, {}), beforeFrom);
}

void DebugListener::Hear(LogKind kind, const std::string& line) {
  if (kind >= beforeFrom) before(kind, line);
  if (kind < LogKind::Info) return;
  const std::string stack = kind == LogKind::Error ? StackTrace() : "";
  if (std::this_thread::get_id() == mainThread) return HandleLog(kind, line, stack);
  engine::PostToMain([=] { HandleLog(kind, line, stack); });
}

void DebugListener::HandleLog(LogKind kind, const std::string& message, const std::string& stackTrace) {
  // A subscriber may log, too: such a line is kept, but tells nobody.
  static bool isTelling = false;
  const auto tell = [](Event<>& event) {
    if (std::exchange(isTelling, true)) return;
    event.Raise();
    isTelling = false;
  };
  const auto plain = WithoutTags(message);
  std::string line;
  if (kind == LogKind::Warning)
    line = fmt::format("<color=yellow>WARNING: {}</color>", plain);
  else if (kind == LogKind::Info)
    line = fmt::format("<color=white>INFO: {}</color>", plain);
  else {
    line = fmt::format("<color=red>ERROR: {}\n{}</color>", plain, stackTrace);
    ++errorCount;
    tell(onNewLogErrorEntry);
  }
  const int length = int(Utf16Length(line));
  loggedStatements.push_back({kind, std::move(line), length});
  characterCount += length;
  for (; characterCount > kCharacters; loggedStatements.pop_front()) characterCount -= loggedStatements.front().length;
  tell(onNewLogEntry);
}

std::string DebugListener::Console() {
  std::string all;
  for (auto& statement : loggedStatements) all += statement.text + '\n';
  return all;
}
void DebugListener::CleanErrorCount() {
  errorCount = 0;
  onNewLogErrorEntry.Raise();
}
void DebugListener::Clear() {
  loggedStatements.clear();
  characterCount = 0;
}
}
