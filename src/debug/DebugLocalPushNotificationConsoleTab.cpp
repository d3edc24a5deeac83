#include "app/notifications/LocalNotificationManager.hpp"
#include "base/unicode.hpp"
#include "debug/TabPanel.hpp"

namespace cribbage {
// The reminders that the phone will show.
class DebugLocalPushNotificationConsoleTab : public TabPanel {
 public:
  Ref<Label> consoleText;
  FIELDS(TabPanel, consoleText)

 private:
  void FirstFrame() override {
    updates = LocalNotificationLogManager::Instance().updateLogListener.Subscribe([this] { UpdateLog(); });
    UpdateLog();
  }
  void UpdateLog() {
    static constexpr size_t kMost = 10000;
    const auto& log = LocalNotificationLogManager::Instance().GetLogText();
    const auto shown = CutToUtf16(log, kMost);
    consoleText->text = ShownLog(shown.size() < log.size() ? std::string(shown) + "\n[truncated]" : log);
  }
  Subscription updates;
};
REGISTER(DebugLocalPushNotificationConsoleTab)
}
