#include "app/AppController.hpp"
#include "debug/DebugConsole.hpp"
#include "debug/DebugListener.hpp"

namespace cribbage {
namespace {
// Opens the console; nobody but a tester ever sees it.
class DebugButton : public Component {
  void Created() override {
    if (!AppController::IsDebug()) return Owner().Destroy();
    Owner().Get<Tap>()->clicked = [] { DebugConsole::Show(); };
  }
};
REGISTER(DebugButton)

// Errors since the console was last open.
class DebugButtonErrorBreadCrumb : public Component {
 public:
  Ref<Label> errorCountText;
  FIELDS(Component, errorCountText)

 private:
  void FirstFrame() override {
    errors = DebugListener::onNewLogErrorEntry.Subscribe([this] { SetErrorCountText(); });
    SetErrorCountText();
  }
  void SetErrorCountText() {
    errorCountText->text = std::to_string(DebugListener::ErrorCount());
    Owner().SetActive(DebugListener::ErrorCount() > 0);
  }
  Subscription errors;
};
REGISTER(DebugButtonErrorBreadCrumb)
}
}
