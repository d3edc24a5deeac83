/*
 * Keeps the ten newest log entries and shows them in a label that a button opens and closes. The
 * subscription made in FirstFrame hands each new entry to OnLogMessage, which stores it and calls
 * Show to rebuild the label. Entries are collected while the console is hidden too, so opening it
 * shows what came before.
 */
#include "app/Singletons.hpp"
#include "debug/DebugListener.hpp"
#include "debug/LogText.hpp"
#include "debug/StackTrace.hpp"
#include "debug/tests/TestScene.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// The last lines of the log in front of the game, with where they came from.
class InAppConsole : public Component {
 public:
  struct Message {
    std::string condition, stackTrace;
    LogKind type;
  };
  void OnLogMessage(const std::string& condition, const std::string& stackTrace, LogKind type);

  Ref<Label> text;
  Ref<Button> toggle;
  FIELDS(Component, text, toggle)

 private:
  void FirstFrame() override;
  void Show();
  std::deque<Message> debugMessages;  // the newest first
  bool hidden = true;
  Subscription entries;
};
REGISTER(InAppConsole)
TEST_SCENE(log, "the last lines of the log, in front of the game") {
  engine::TheWorld().Keep(engine::Open("InAppConsole"));
}

void InAppConsole::FirstFrame() {
  toggle->clicked = [this] {
    hidden = !hidden;
    Show();
  };
  entries = DebugListener::onNewLogEntry.Subscribe([this] {
    // The signal carries no entry, so the newest one is read from the listener's list. The trace
    // is passed empty, which makes OnLogMessage take the current stack.
    if (const auto& lines = DebugListener::Statements(); !lines.empty())
      OnLogMessage(lines.back().text, "", lines.back().kind);
  });
  Show();
}
void InAppConsole::OnLogMessage(const std::string& condition, const std::string& stackTrace, LogKind type) {
  constexpr size_t kKept = 10;
  debugMessages.push_front({condition, stackTrace.empty() ? StackTrace() : stackTrace, type});
  // One entry comes in at the front for each one that may leave at the back, so the eleventh
  // pushes out the oldest and there are never more than ten.
  if (debugMessages.size() > kKept) debugMessages.pop_back();
  Show();
}
void InAppConsole::Show() {
  toggle->SetText(hidden ? "show" : "hide");
  text->Owner().SetActive(!hidden);
  // While hidden, the text isn't built. Nothing is lost by that, since opening the console comes
  // through here again and builds it from the queue.
  if (hidden) return;
  std::string all;
  // Walks backwards because the newest is at the front: the label reads from the oldest at the top
  // to the newest at the bottom.
  for (auto message = debugMessages.rbegin(); message != debugMessages.rend(); ++message)
    all += message->condition + "\n" + message->stackTrace + "\n";
  text->text = WithBreaks(all);
}
}
