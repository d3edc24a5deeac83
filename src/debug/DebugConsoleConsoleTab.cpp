#include "app/SystemInfoManager.hpp"
#include "debug/DebugConsoleContent.hpp"
#include "debug/TabPanel.hpp"

namespace cribbage {
namespace {
// What the program says.
class DebugConsoleConsoleTab : public TabPanel {
 public:
  Ref<Button> all, warnings, errors;
  Ref<TextField> search;
  Ref<DebugConsoleContent> consoleText;
  FIELDS(TabPanel, all, warnings, errors, search, consoleText, &DebugConsoleConsoleTab::Clear,
         &DebugConsoleConsoleTab::Copy)
  void Clear() {
    DebugListener::Clear();
    consoleText->HandleNewEntry();
  }
  void Copy() { SystemInfoManager::SetClipboardContents(DebugListener::Console()); }

 private:
  void FirstFrame() override {
    all->clicked = [this] { Choose(LogKind::Info, *all); };
    warnings->clicked = [this] { Choose(LogKind::Warning, *warnings); };
    errors->clicked = [this] { Choose(LogKind::Error, *errors); };
    search->changed = [this](const std::string&) { consoleText->HandleNewEntry(); };
    consoleText->filter = [this](const DebugListener::Statement& line) {
      return line.kind >= from && line.text.find(search->Text()) != line.text.npos;
    };
    entries = DebugListener::onNewLogEntry.Subscribe([this] { isCounted = false; });
  }
  void Frame() override {
    if (std::exchange(isCounted, true)) return;
    const auto& lines = DebugListener::Statements();
    const auto count = [&](LogKind kind) { return std::ranges::count(lines, kind, &DebugListener::Statement::kind); };
    warnings->text = fmt::format("Warnings {}", count(LogKind::Warning));
    errors->text = fmt::format("Errors {}", count(LogKind::Error));
  }
  void Choose(LogKind kind, Button& chosen) {
    from = kind;
    for (auto* key : {all.Get(), warnings.Get(), errors.Get()})
      key->Owner().Get<Panel>()->surface = &engine::TheTheme().surfaces.at(key == &chosen ? "toollit" : "toolkey");
    consoleText->HandleNewEntry();
  }
  LogKind from = LogKind::Info;
  Subscription entries;
  bool isCounted = false;
};
REGISTER(DebugConsoleConsoleTab)
}
}
